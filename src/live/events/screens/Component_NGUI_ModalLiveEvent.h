#pragma once
#include "engine/core/List.h"
#include "engine/drawing/TextLayout.h"
#include "events/live/ZoEventDefinition.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class MatchObjectDefinition;
class UiGrid;
class UiLabel;
class UiProgressBar;
class UiSprite;

/// A reward on an event's track: won, next, or still to come.
class Component_NGUI_LiveEvent_RewardDisc : public Component {
public:
    enum class Look { Uncompleted, Next, Completed };
    void SetReward(const std::string& rewardId, int threshold);
    void SetLook(Look look);
    /// Flips to gold.
    void Win(float delay);
    void OnClick() { clickCallback(); }
    static void Describe(Fields<Component_NGUI_LiveEvent_RewardDisc>& fields);

    std::string rewardId;
    Callback<void()> clickCallback;

private:
    Ref<UiSprite> pennant, rewardIcon;
    Ref<UiLabel> points;
    Ref<Node> tickImage;
};

/// An event's track of rewards, as used by three dialogs: a bar with one equal section for each reward.
class RewardTrack : public Component {
public:
    using Discs = List<Ref<Component_NGUI_LiveEvent_RewardDisc>>;
    void SetRewards(const std::vector<std::string>& ids, const std::vector<int>& thresholds);
    /// Rewards before the tier are won; the share is for the current one. If `seen` is given,
    /// shows the others being won.
    void SetProgress(int tier, float share, std::optional<int> seen = {});
    /// Shows how far the bar would reach with that many rewards.
    void Preview(int tier);
    /// Moves the arrow above that reward.
    void PointAt(int tier);
    const Discs& GetDiscs() const { return rewardDiscs; }
    static void Describe(Fields<RewardTrack>& fields);

private:
    float ShareOf(float tiers) const;  // of the bar

    Ref<UiGrid> rewardsContainer;
    Ref<Node> progressContainer;  // the bar with everything on it; hidden once all rewards are won
    Ref<UiProgressBar> progressFill, ProgressFillPreviewImage;
    Ref<Node> pointer;  // at the end of the bar
    Ref<Node> arrowWidget;
    float m_length = 0, m_room = 0;
    Discs rewardDiscs;
};

/// Describes an event's selected reward.
class RewardText : public Component {
public:
    void Show(const std::string& rewardId);
    void Punch();
    static void Describe(Fields<RewardText>& fields);

private:
    Ref<UiSprite> currentRewardImage;
    Ref<UiLabel> currentRewardNameLabel, currentRewardDescLabel;
    std::optional<TextStyle> m_plain;  // for text other than rarities
};

/// A live event: how to earn its points, what they give, how long it lasts, and the way into it.
class Component_NGUI_ModalLiveEvent : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnAffirmativeButtonClick();
    void EventConfirmationCancelled();
    static void Describe(Fields<Component_NGUI_ModalLiveEvent>& fields);

private:
    void OnClickReward(int tier);
    void ShowReward(int tier);
    bool LeadsToLevel() const;

    Shared<ZoEventDefinition> currentEvent;
    Ref<UiLabel> titleLabel, howToPlayLabel, buttonLabel, timeLeftLabel, progressLabel;
    Ref<Node> progressContainer;  // the current tier's points
    Ref<UiSprite> resourceIcon;
    Ref<RewardTrack> track;
    Ref<RewardText> reward;
    Ref<Node> m_isNext;   // over the next reward
    Ref<UiLabel> m_toGo;  // how many points are missing for the selected reward
    int m_points = 0, m_nextTier = 0;
    std::vector<int> m_thresholds;
    Ref<Node> figures;  // pictures of things, by the event's level
    Ref<Node> entryRequirement;
    Ref<UiLabel> entryRequirementLabel;
};
