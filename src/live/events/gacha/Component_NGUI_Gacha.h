#pragma once
#include "engine/core/List.h"
#include "events/gacha/ZoGachaManager.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_NGUI_LootInfoButton;
class Ticket;
class UiGrid;
class UiLabel;
class UiSprite;

/// One of the vaults: its possible contents, and its price.
class Component_GachaTier : public Component {
public:
    void SetTier(GachaLevel level);
    void Update() override;
    void Buy();
    static void Describe(Fields<Component_GachaTier>& fields);

private:
    GachaLevel m_level = GachaLevel::Small;
    Ref<UiSprite> Chest, ResourceIcon;
    Ref<UiLabel> Name, Cost, Points;
    List<Ref<UiSprite>> Rewards;
    Ref<Component_NGUI_LootInfoButton> m_lootInfo;
    Ref<Ticket> m_ticket;
    Ref<Node> m_free;
};

class Component_NGUI_Gacha : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_Gacha>& fields);

private:
    Ref<UiLabel> Title, ChanceLabel;
    Ref<Node> ChanceContainer;
    Ref<UiGrid> Tiers;
};

/// On the HUD: the time until the next free little vault.
class Component_NGUI_GachaCountdown : public Component {
public:
    void Update() override;
    static void Describe(Fields<Component_NGUI_GachaCountdown>& fields);

private:
    Ref<UiLabel> Label;
};
/// On the HUD: shown while one is free.
class Component_NGUI_GachaFree : public Component {
public:
    void Update() override;
    static void Describe(Fields<Component_NGUI_GachaFree>& fields);

private:
    Ref<Node> Container;
};
