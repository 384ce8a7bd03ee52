#pragma once
#include "engine/core/Shared.h"
#include "level/GoalData.h"

class Component_FogArea;
class LevelData;
struct SaveData_Goal;

/// One objective of a level: it counts towards its target, completes once, and brings its reward. What it
/// keeps waiting, fog or a star on the screen, hears of its progress.
class Goal : public Object {
public:
    explicit Goal(GoalData data);

    const GoalData Data;
    int TimesToComplete = 1, TimesDoneSoFar = 0;
    int ChainQuestNumber = 0;  // its place in its chain, from 1
    bool EverViewed = false;
    bool PlusCompleted = false;                                  // its land was paid for
    int m_resourceCost = 0, m_scoreCost = 0, m_premiumCost = 0;  // of that land; they can fall

    GameActionTypeID GoalType() const { return Data.ObjectiveType; }
    bool IsFogGoal() const;
    bool AutoComplete() const { return Data.Chain == GoalChainID::D; }
    bool CanPayToSkip() const { return Data.SkipCost > 0; }
    bool HasIcon() const { return !Data.IconPrefab.empty(); }
    /// The template of what stands for it.
    std::string Picture() const;
    bool Complete() const { return m_completed; }
    /// None when the board has no such fog any more.
    Ref<Component_FogArea> FogArea() const;
    /// Its place among the stars that the level has open; -1 for none.
    int UIIndex() const;

    // ---- Texts for the player ----
    std::string Text() const { return Translate(Data.KeyText); }
    std::string HelpText() const { return Translate(Data.KeyHelp); }
    /// "2 / 5".
    std::string CountLabelText() const;

    // ---- Progress. A completed goal stays completed ----
    void SatisfyOnce();
    /// For objectives that can also be farther away again.
    void SetSatisfactionCount(int count);
    void TryCheckComplete();
    /// Done without having been reached; whoever offers it takes the price.
    void Skip();
    void ForceComplete() { m_completed = true; }
    void Reset();

    // ---- Its reward ----
    /// A star of its own or the level's reward; empty for none.
    std::string GetNormalRewardPrefab() const;
    void DropReward();
    /// Without waiting for the star on the screen.
    void TryDropDueReward();

    /// The player watched a film for it.
    void ReduceCost();

    SaveData_Goal GetSaveDataObject() const;
    void InitFromSaveData(const SaveData_Goal& record);

private:
    const LevelData* OwnLevel() const;
    std::string Translate(const std::string& term) const;
    void CountChanged();
    void TryComplete();
    void CompleteInUI(float delay);
    void CountStars() const;

    bool m_completed = false;
    bool m_isRewardDue = false;  // the screen shows the star first
    bool m_wasReached = false;   // in the visit before, which ended too soon for its reward
};
