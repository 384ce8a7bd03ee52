#pragma once
#include "engine/core/Shared.h"
#include "level/GoalData.h"

class Component_FogArea;
class LevelData;
struct SaveData_Goal;

/// One objective of a level: it counts towards its target, completes once, and brings its reward. Things that
/// wait for it, fog or a star on the screen, are told about its progress.
class Goal : public Object {
public:
    explicit Goal(GoalData data);

    const GoalData Data;
    int TimesToComplete = 1, TimesDoneSoFar = 0;
    int ChainQuestNumber = 0;  // its place in its chain, from 1
    bool EverViewed = false;
    bool PlusCompleted = false;                                  // its land has been paid for
    int m_resourceCost = 0, m_scoreCost = 0, m_premiumCost = 0;  // prices of that land, which can fall

    GameActionTypeID GoalType() const { return Data.ObjectiveType; }
    bool IsFogGoal() const;
    bool AutoComplete() const { return Data.Chain == GoalChainID::D; }
    bool CanPayToSkip() const { return Data.SkipCost > 0; }
    bool HasIcon() const { return !Data.IconPrefab.empty(); }
    /// The template that represents it.
    std::string Picture() const;
    bool Complete() const { return m_completed; }
    /// None if the board no longer has such fog.
    Ref<Component_FogArea> FogArea() const;
    /// Its position among the level's open stars; -1 for none.
    int UIIndex() const;

    // ---- Texts for the player ----
    std::string Text() const { return Translate(Data.KeyText); }
    std::string HelpText() const { return Translate(Data.KeyHelp); }
    /// "2 / 5".
    std::string CountLabelText() const;

    // ---- Progress. A completed goal stays completed ----
    void SatisfyOnce();
    /// For objectives whose progress can also go down.
    void SetSatisfactionCount(int count);
    void TryCheckComplete();
    /// Completes it without reaching it; the caller charges the price.
    void Skip();
    void ForceComplete() { m_completed = true; }
    void Reset();

    // ---- Its reward ----
    /// Its own star or the level's reward; empty for none.
    std::string GetNormalRewardPrefab() const;
    void DropReward();
    /// Doesn't wait for the star on the screen.
    void TryDropDueReward();

    /// For a film that the player watched.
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
    bool m_wasReached = false;   // in the last visit, which ended before the reward
};
