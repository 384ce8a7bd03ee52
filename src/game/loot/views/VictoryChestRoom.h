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

/// For a chest's bar: its total time, the remaining time, or that it is ready.
void ShowChestTime(const VictoryChestVO& chest, const Ref<UiProgressBar>& bar, const Ref<UiLabel>& label);

/// A chest in the room: its remaining time, and what a tap does now.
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

/// The room in which the chests of won levels are opened.
class Component_NGUI_ModalVictoryChestRoom : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Awake() override;
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    /// Closes it for good, for players who go to look at one of its chests.
    static void CloseWindow();
    static void Describe(Fields<Component_NGUI_ModalVictoryChestRoom>& fields);

private:
    void RefreshChests();

    std::vector<Ref<Component_NGUI_VictoryChestRoom_ChestItem>> chestItems;
    std::vector<Ref<Component_NGUI_LootInfoButton>> lootInfoButtons;
};

/// Opens the room. Has a mark for each chest, and the time of the one being opened.
class Component_NGUI_VictoryChestsEntryButton : public Component {
public:
    void Awake() override;
    void Update() override;
    /// In a level it only appears for a chest that flies to it.
    static void ShowChestHUD(bool shouldShowInLevel);
    static Ref<Node> GetChestTransform();
    void Event_Pressed();
    static void Describe(Fields<Component_NGUI_VictoryChestsEntryButton>& fields);

private:
    void UpdateStatus();

    Ref<UiProgressBar> slider;
    Ref<UiLabel> labelTimer;
    std::vector<Ref<UiSprite>> m_marks;  // one per chest
    Ref<Node> m_timer, labelNew, labelReady;
    bool isButtonActive = true;
    const VictoryChestVO* wasJustUnlocking = nullptr;  // one frame ago
};
