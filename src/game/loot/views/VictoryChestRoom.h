#pragma once
#include "engine/core/Component.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_NGUI_LootInfoButton;
class Ticket;
class UiLabel;
class UiProgressBar;
class UiSprite;
class VictoryChestVO;
enum class VictoryChestState : int;

/// On a chest's bar: how long it takes, how long still, or that it is ready.
void ShowChestTime(const VictoryChestVO& chest, const Ref<UiProgressBar>& bar, const Ref<UiLabel>& label);

/// A chest in the room: how long it still takes, and what a tap does now.
class Component_NGUI_VictoryChestRoom_ChestItem : public Component {
public:
    void SetChest(int index);
    void ChestPressed();
    void Update() override;
    static void Describe(Fields<Component_NGUI_VictoryChestRoom_ChestItem>& fields);

private:
    void ShowState();
    void Press(VictoryChestState state);

    int chestIndex = 0;
    Ref<Ticket> m_ticket;
    Ref<UiSprite> m_thing;
    Ref<UiProgressBar> slider;
    Ref<UiLabel> labelName, labelProgressBar, labelOtherUnlockInProgress, labelGemCost, m_word;
    Ref<Node> m_priceContainer;
};

/// The room where the chests of won levels open.
class Component_NGUI_ModalVictoryChestRoom : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Awake() override;
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    /// For who looks at one of its chests: it doesn't come back.
    static void CloseWindow();
    static void Describe(Fields<Component_NGUI_ModalVictoryChestRoom>& fields);

private:
    void RefreshChests();

    std::vector<Ref<Component_NGUI_VictoryChestRoom_ChestItem>> chestItems;
    std::vector<Ref<Component_NGUI_LootInfoButton>> lootInfoButtons;
};

/// The way to the room, with a mark for each chest and the time of the one that is being opened.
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
    void UpdateStatus();

    Ref<UiProgressBar> slider;
    Ref<UiLabel> labelTimer;
    std::vector<Ref<UiSprite>> m_marks;  // one a chest
    Ref<Node> m_timer, labelNew, labelReady;
    bool isButtonActive = true;
    const VictoryChestVO* wasJustUnlocking = nullptr;  // in the last frame
};
