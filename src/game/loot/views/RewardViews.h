#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"

class Component_NGUI_DrawnObjectIcon;
class MatchObjectDefinition;
class UiButton;
class UiLabel;

ENUM(RewardTierID, Free, Elite, Exalted)

/// A row in a list of rewards: what it is, and whether the player will get it.
class Component_NGUI_RewardScrollItem : public Component {
public:
    void SetInfo(const MatchObjectDefinition& kind, RewardTierID tier, bool enabled);
    static void Describe(Fields<Component_NGUI_RewardScrollItem>& fields);

private:
    Ref<UiButton> m_button;
    Ref<Component_NGUI_DrawnObjectIcon> m_drawnRewardItemIcon;
    Ref<UiLabel> m_itemName, m_itemLevel, m_itemDesc, m_rarity;
    Ref<Node> m_redX, m_greenCheck;
    Ref<Node> m_eliteOnly, m_exaltedOnly, m_eliteStars, m_exaltedStars;  // who can get it
};

/// A reward with a tooltip, shown while the pointer is over it.
class Component_RewardObject : public Component {
public:
    void OnHover(bool isOver);
    static void Describe(Fields<Component_RewardObject>& fields);

private:
    Ref<Node> tooltip;
};
