#pragma once
#include <string>

#include "engine/core/Component.h"
#include "events/ZoEventRewardItem.h"

class UiLabel;
class UiSprite;

/// A thing among those that a popup promises: its picture, its name, and how many there are.
class Modal_FinalEventMissionReward_Item : public Component {
public:
    void SetItem(const ZoEventRewardItem& item);
    static void Describe(Fields<Modal_FinalEventMissionReward_Item>& fields);

private:
    Ref<UiSprite> DrawnObjectIcon;
    Ref<UiLabel> ItemName, ItemAmount;
};
