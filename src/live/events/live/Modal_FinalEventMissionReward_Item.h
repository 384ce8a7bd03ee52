#pragma once
#include "loot/views/PromisedThing.h"

struct ZoEventRewardItem;

/// A reward of an event, or a part of an offer, which also shows where it arrives.
class Modal_FinalEventMissionReward_Item : public PromisedThing {
public:
    /// Uses the current event.
    void SetItem(const ZoEventRewardItem& item);
    static void Describe(Fields<Modal_FinalEventMissionReward_Item>& fields);

private:
    Ref<UiLabel> Level;
    Ref<Node> LevelContainer, UniqueBadge, DoubleBadge, CampBadge, EventLevelBadge;
};
