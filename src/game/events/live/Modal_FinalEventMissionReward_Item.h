#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class MatchObjectDefinition;
class UiLabel;
class UiSprite;
struct ZoEventRewardItem;

/// A thing that a popup promises: its picture, name and number, and where it arrives. Tapping it shows more.
class Modal_FinalEventMissionReward_Item : public Component {
public:
    /// Uses the current event.
    void SetItem(const ZoEventRewardItem& item);
    /// With the number after the name: "Daisy Nest x4".
    void SetItem(const std::string& prefabName, int count);
    /// Whether the thing is unknown, and another is shown in its place.
    bool IsInvalid() const { return m_isInvalid; }
    void ShowInfoForBonusItem();
    static void Describe(Fields<Modal_FinalEventMissionReward_Item>& fields);

private:
    void ShowThing(const std::string& prefabName);

    Ref<UiSprite> DrawnObjectIcon;
    Ref<UiLabel> ItemName, ItemAmount, Level;
    Ref<Node> LevelContainer, UniqueBadge, DoubleBadge, CampBadge, EventLevelBadge;
    Ptr<MatchObjectDefinition> m_kind;
    bool m_isInvalid = false;
};
