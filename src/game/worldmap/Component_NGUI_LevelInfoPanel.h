#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "text/IFollowsLanguage.h"

class Component_NGUI_ChallengeUIHolder_v1;
class Component_NGUI_UITransition;
class FocalObjectView;
class LevelData;
class MapLocationDefinition;
class MatchObjectDefinition;
class UiLabel;
class UiProgressBar;
class UiWidget;

/// Describes a level before it is played: its stars and records, what it gives, and what it costs.
class Component_NGUI_LevelInfoPanel : public Component, public IFollowsLanguage {
public:
    void Awake() override;
    /// The additional cost is added to the level's own.
    void ShowForLevel(const std::string& levelId, int additionalCost);
    bool IsShowingFor(const std::string& levelId) const;
    /// Empty if the panel is closed.
    std::string ShownLevel() const {
        return IsShowingFor(m_currentLevelID) ? m_currentLevelID : std::string();
    }
    void UpdateLevelInfo();
    void ShowLanguage() override { Refresh(); }
    int GetCost() const;

    uint64_t OriginID = 0;  // of the camp's door that opened the panel
    void PlayLevelButtonClicked();
    void ResetLevelSaveFile();
    void Close();
    // These explain the numbers and pictures.
    void TimeDragonPowerClicked();
    void PointsClicked();
    void RewardHealProgressClicked();
    void Reward1Clicked() { ExplainReward(0); }
    void Reward2Clicked() { ExplainReward(1); }
    void Reward3Clicked() { ExplainReward(2); }

    Ref<UiWidget> CameraScreenOffsetWidthMarker;  // its width is what the panel covers of the map

    /// Offers chalices for a film if there are too few.
    void FilmClicked();
    void Update() override;

    static void Describe(Fields<Component_NGUI_LevelInfoPanel>& fields);

private:
    void Refresh() {
        if (!m_currentLevelID.empty()) UpdateLevelInfo();
    }
    Task<> AskAndReset();
    void SetCost(int cost);
    void ShowGoals(const LevelData& level);
    void ShareRoom();
    void ShowRewardEggs(const LevelData& level);
    /// If there is nothing else to show yet: what merges into the thing that is needed.
    void ShowWayTo(Ptr<MatchObjectDefinition> wanted);
    void ShowBestDragons();
    void ShowProgressReward(const LevelData& level);
    void ShowVictoryChest(const LevelData& level);
    /// If no eggs are given: what each new star brings, and where the route continues.
    void ShowGains(const LevelData& level);
    /// Returns whether it is a challenge, which shows the prizes of its stages instead of eggs and chest.
    bool ShowChallenge(const LevelData& level);
    void FillSlot(int slot, Ptr<MatchObjectDefinition> kind);
    void ExplainReward(int slot);

    std::string m_currentLevelID;
    Shared<MapLocationDefinition> m_currentLocation;  // none if the panel was opened from the camp
    int additionalCost = 0, m_cost = 0;

    Ref<Component_NGUI_UITransition> Transitioner;
    Ref<UiLabel> Label_LevelName, Label_CampName, Label_BestTime, Label_HighScore;
    Ref<UiLabel> Label_PlayButtonText, Label_PlayButtonText_NoEnergyRing, Label_EnergyCost;
    Ref<Node> EnergySpriteObj, ResetBtn, rewardedVideoButton;
    Ref<Node> ClockIconObj, DragonPowerIconObj;
    Ref<UiWidget> m_page;  // below the things
    // What wins the level, and the stars won there.
    Ref<Node> m_records, m_things, m_more, m_toWin, m_stars, m_way;
    Ref<FocalObjectView> m_toWinIcon;
    Ref<UiLabel> m_toWinCount;
    std::vector<Ref<Node>> m_wonStars;
    // Places for three things: a level's eggs, or the camp's best dragons.
    struct Slot {
        Ref<Node> EggIconObject;
        Ref<FocalObjectView> EggDrawnObjectIcon;
        Ref<Node> plate;  // below its text, and only shown with it
        Ref<UiLabel> EggRarityLabel;
        Ref<Node> isWon;
        std::string object;  // the one that it shows; empty for none
        void SetWords(const std::string& text);
        static void Describe(Fields<Slot>& fields);
    };
    std::vector<Slot> m_slots;
    Ref<Node> RewardsLockIconObj;
    Ref<UiLabel> Label_NoIndigenousEggs;
    // The reward for every few wins.
    Ref<Node> Slot3Container;
    Ref<FocalObjectView> DrawnIcon3;
    Ref<UiProgressBar> Slot3ProgressSlider;
    Ref<UiLabel> Label_ItemsCollected;
    // The chest for a win.
    Ref<Node> m_chest;
    Ref<FocalObjectView> VictoryChestIcon;
    Ref<UiLabel> Label_Guaranteed, VictoryChestDescription;
    // What can be gained if there are no eggs.
    Ref<Node> m_starGift, m_opens;
    Ref<FocalObjectView> m_starGiftIcon;
    Ref<UiLabel> m_starGiftText, m_opensText;
    Ref<UiLabel> ChallengeTimeLimit;
    Ref<Component_NGUI_ChallengeUIHolder_v1> ChallengeLevelUI_v1;  // replaces the stages
    // For the camp.
    Ref<Node> m_healed;
    Ref<UiLabel> m_healedLand;
};
