#pragma once
#include "events/screens/Component_NGUI_ModalLiveEvent.h"
#include "save/records/EventRecords.h"

class MatchObjectDefinition;
class ModalGeneric1ButtonDefinition;
class UiPicture;

/// Announces a reward to the player.
Shared<ModalGeneric1ButtonDefinition> NoteOfReward(const MatchObjectDefinition& kind);

/// An offer after an event: the next reward that the player missed, or doubling some of those won.
class EventRewardPopupDefinition : public ModalDialogDefinition {
public:
    enum class Type { UPSELL, DOUBLE_REWARD };
    EventRewardPopupDefinition(Type type, const SaveData_Event& event)
        : ModalDialogDefinition(type == Type::UPSELL ? "ModalDialog_LiveEvent_Upsell"
                                                     : "ModalDialog_LiveEvent_DoubleItems"),
          eventId(event.m_eventId) {
        TransientPersist = true;  // it asks before closing
        CloseWithExternalTap = false;
    }
    /// In the camp, for an event about which the player hasn't decided yet; otherwise none.
    static Shared<ModalDialogDefinition> Due();
    std::string eventId;
};

/// What both offers share: the past event, and the player's progress in it.
class EventOffer : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<EventOffer>& fields);

protected:
    /// None if the player's record has been replaced.
    Ptr<SaveData_Event> Event() const;
    static Task<> ShowRewards(std::vector<std::string> rewardIds);
    static Task<bool> AskToLeave(std::string gift = {});
    /// Works even while another popup covers it.
    void Close() { m_offer->TryClosePanel(); }

    Shared<ModalDialogDefinition> m_offer;
    std::string m_eventId;
    int m_reached = 0;             // rewards won
    int m_gained = 0, m_size = 0;  // points in the tier after these
    int purchaseCost = 0;          // gems
    Ref<RewardTrack> track;
    Ref<UiLabel> ButtonDescription;
};

class Component_NGUI_ModalLiveEvent_Upsell : public EventOffer {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnPurchaseClicked();
    void OnCloseClicked();
    static void Describe(Fields<Component_NGUI_ModalLiveEvent_Upsell>& fields);

private:
    Task<> Buy();
    static Task<> TellAndGoHome(std::string rewardId);
    Task<> Leave();
    void Decide();

    std::string rewardId;
    bool hasItemBeenAwarded = false;
    Ref<UiLabel> titleLabel, EventOverItemDescription;
    Ref<RewardText> reward;
};

/// A reel that ends on "twice" or on "once".
class Component_NGUI_LiveEvent_RewardDisc_Slot : public Component {
public:
    void Show(const std::string& rewardId, bool isDoubled);
    void SpinTheWheel(bool isDoubled, int slotIndex, Callback<void()> onComplete);
    static void Describe(Fields<Component_NGUI_LiveEvent_RewardDisc_Slot>& fields);

private:
    void SetWheel(float offset);

    Ref<UiSprite> rewardIcon;
    Ref<UiPicture> UnblurredImage, BlurredNumbers;
    Ref<Node> FrameGlow;
};

class Component_NGUI_ModalLiveEvent_DoubleItems : public EventOffer {
public:
    static constexpr int k_doubled = 3;

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnPurchaseClicked();
    void OnCollectClicked();
    void OnCloseClicked();
    static void Describe(Fields<Component_NGUI_ModalLiveEvent_DoubleItems>& fields);

private:
    void ShowButtons();
    Task<> BuySpin();
    void SpinWheel(const std::vector<bool>& doubled);
    void Collect();
    Task<> Leave();
    void Reject();
    void Decide(SaveData_Event& event);

    int numSlotsSpinning = 0;
    bool prizeCollected = false;
    Ref<UiGrid> slots, buttons;
    Ref<Node> CollectButton, RespinText, CTAText;
    List<Ref<Component_NGUI_LiveEvent_RewardDisc_Slot>> rewardSlots;
};
