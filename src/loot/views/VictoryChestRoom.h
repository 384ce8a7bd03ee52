#pragma once
#include "engine/core/Component.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Ticket;
class UiLabel;
class UiProgressBar;
class UiSprite;
class VictoryChestVO;

/// A chest in the room: how long it still takes, and what a tap does now.
class Component_NGUI_VictoryChestRoom_ChestItem : public Component {
public:
    void SetChest(int index);
    void ChestPressed();
    void Update() override;
    static void Describe(Fields<Component_NGUI_VictoryChestRoom_ChestItem>& fields);

private:
    void ShowState();
    Task<> OpenForGems();

    int chestIndex = 0;
    Ref<Ticket> m_ticket;
    Ref<UiSprite> m_thing;
    Ref<UiLabel> m_name, m_time, m_word, m_price;
    Ref<Node> m_priceContainer;
};

/// The room where the chests of won levels open.
class Component_NGUI_ModalVictoryChestRoom : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Awake() override;
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalVictoryChestRoom>& fields);

private:
    void RefreshChests();

    std::vector<Ref<Component_NGUI_VictoryChestRoom_ChestItem>> chestItems;
};

/// The way to the room, with the time of the chest that is being opened.
class Component_NGUI_VictoryChestsEntryButton : public Component {
public:
    void Awake() override;
    void Update() override;
    /// In a level it is only there for the chest that flies to it.
    static void ShowChestHUD(bool shouldShowInLevel);
    static Ref<Node> GetChestTransform();
    void Event_Pressed();
    static void Describe(Fields<Component_NGUI_VictoryChestsEntryButton>& fields);

private:
    Ref<UiProgressBar> slider;
    Ref<UiLabel> labelTimer;
    Ref<Node> m_timer, labelNew, labelReady;
    bool isButtonActive = true, wasJustUnlocking = false;
};
