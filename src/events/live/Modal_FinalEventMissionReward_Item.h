#pragma once
#include <string>

#include "engine/core/Component.h"

class UiLabel;
class UiSprite;
struct ZoEventRewardItem;

/// A thing among those that a popup promises: its picture, its name, and how many there are.
class Modal_FinalEventMissionReward_Item : public Component {
public:
    void SetItem(const ZoEventRewardItem& item);
    /// With the number behind the name: "Daisy Nest x4".
    void SetItem(const std::string& prefabName, int count);
    /// This build doesn't know the thing.
    bool IsInvalid() const { return m_isInvalid; }
    static void Describe(Fields<Modal_FinalEventMissionReward_Item>& fields);

private:
    void Show(const std::string& prefabName, const std::string& behindName, const std::string& amount);

    Ref<UiSprite> DrawnObjectIcon;
    Ref<UiLabel> ItemName, ItemAmount;
    bool m_isInvalid = false;
};
