#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class MatchObjectDefinition;
class UiLabel;
class UiSprite;
struct ZoEventRewardItem;

/// A thing among those that a popup promises: its picture, its name, how many there are, and where they
/// arrive. A tap tells more.
class Modal_FinalEventMissionReward_Item : public Component {
public:
    /// Its event is the present one.
    void SetItem(const ZoEventRewardItem& item);
    /// With the number behind the name: "Daisy Nest x4".
    void SetItem(const std::string& prefabName, int count);
    /// The game doesn't know the thing, and shows another in its place.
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
