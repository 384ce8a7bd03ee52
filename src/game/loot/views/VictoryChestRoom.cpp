#include "loot/views/VictoryChestRoom.h"

#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "fx/motion/Tween.h"
#include "level/LevelDataManager.h"
#include "loot/VictoryChestManager.h"
#include "loot/views/LootInformation.h"
#include "loot/views/VictoryChestPurchase.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/Ticket.h"

namespace Texts = ScriptLocalization::Script;
namespace Dialogs = ScriptLocalization::Dialogs;
using Chests = VictoryChestManager;

namespace {
constexpr const char* k_room = "ModalVictoryChestRoom";
}  // namespace

void ShowChestTime(const VictoryChestVO& chest, const Ref<UiProgressBar>& bar, const Ref<UiLabel>& label) {
    constexpr float k_TimerSliderPrefillValue = 0.01f;  // otherwise a new bar looks empty
    VictoryChestState state = chest.GetState();
    bool isUnlocking = state == VictoryChestState::Unlocking, isReady = state == VictoryChestState::Ready;
    SetValue(bar, isUnlocking ? chest.GetRemainingTimePercentage() + k_TimerSliderPrefillValue
                  : isReady   ? 1
                              : 0);
    SetText(label, isReady ? Texts::Victory_Chest_Misc_5()
                           : Chests::FormatTimeSpanWithUnits(isUnlocking ? chest.TimeToUnlockInSeconds()
                                                                         : chest.TimeToUnlock()));
}

// ---- A chest ----

void Component_NGUI_VictoryChestRoom_ChestItem::Describe(
    Fields<Component_NGUI_VictoryChestRoom_ChestItem>& fields) {
    using T = Component_NGUI_VictoryChestRoom_ChestItem;
    fields.Add("Ticket", &T::m_ticket).Add("Thing", &T::m_thing).Add("Word", &T::m_word);
    fields.Add<&T::slider>().Add<&T::labelName>().Add<&T::labelProgressBar>();
    fields.Add<&T::labelOtherUnlockInProgress>().Add<&T::labelGemCost>();
    fields.Add("PriceContainer", &T::m_priceContainer).Handler<&T::ChestPressed>();
}

void Component_NGUI_VictoryChestRoom_ChestItem::SetChest(int index) {
    chestIndex = index;
    ShowState();
    if (m_thing && Chests::At(index).Definition())
        Tween::PunchScale(m_thing->GetNode(), "Punch Chest", 1.5f, 0.25f);
}

void Component_NGUI_VictoryChestRoom_ChestItem::ShowState() {
    const VictoryChestVO& chest = Chests::At(chestIndex);
    VictoryChestState state = chest.GetState();
    Ptr<MatchObjectDefinition> kind = chest.Definition();
    bool isLocked = state == VictoryChestState::Locked,
         isWaiting = isLocked && Chests::IsUnlockingInProgress();
    bool costs = isWaiting || state == VictoryChestState::Unlocking;
    m_ticket->SetKind(!kind ? TicketKind::Grey : costs ? TicketKind::Orange : TicketKind::Green);
    if (m_thing)
        m_thing->SetSprite(kind ? PrefabDB::GetSpriteFromSpriteReference(kind->PrefabName) : nullptr);
    SetText(labelName, kind ? kind->Name() : "");
    SetText(labelOtherUnlockInProgress, isWaiting ? Texts::Victory_Chest_Misc_2() : "");
    Show(slider, bool(kind));
    ShowChestTime(chest, slider, labelProgressBar);
    Show(m_priceContainer, costs);
    SetText(labelGemCost, kind ? std::to_string(kind->OnTapGemCost) : "");
    SetText(m_word, !kind      ? Dialogs::Chest_Room_Empty_Slot()
                    : costs    ? ""
                    : isLocked ? Dialogs::Chest_Room_Unlock()
                               : Texts::Chest_Room_Collect());
}

void Component_NGUI_VictoryChestRoom_ChestItem::Update() {
    const VictoryChestVO& chest = Chests::At(chestIndex);
    if (!chest.m_hasStartedUnlocking || m_ticket->Kind() != TicketKind::Orange) return;
    if (chest.GetState() == VictoryChestState::Ready)
        Chests::S().UpdatedChests.CallEach("a victory chest");
    else
        ShowChestTime(chest, slider, labelProgressBar);
}

void Component_NGUI_VictoryChestRoom_ChestItem::ChestPressed() {
    const VictoryChestVO& chest = Chests::At(chestIndex);
    VictoryChestState state = chest.GetState();
    LogInfo("[ORVELLE] Victory Chest Button Pressed - State " + EnumText(state));
    Press(state);
    LogInfo("[ORVELLE] Victory Chest Button Pressed - State After: " + EnumText(chest.GetState()));
}
void Component_NGUI_VictoryChestRoom_ChestItem::Press(VictoryChestState state) {
    switch (state) {
        case VictoryChestState::Empty: return;
        case VictoryChestState::Locked:
            if (Chests::IsUnlockingInProgress()) break;
            Chests::StartUnlocking(chestIndex);
            return AudioManager::Play("SFX_VictoryChest_TapUnlock");
        case VictoryChestState::Unlocking: break;
        case VictoryChestState::Ready:
            AudioManager::Play("SFX_VictoryChest_TapCollect");
            Chests::CollectChest(chestIndex, false);
            return Game::InAHomeArea() ? PopupManager::HideCurrent() : Component_NGUI_ModalLevelLoot::Open();
    }
    PopupManager::Show(Make<VictoryChestPurchaseDefinition>(chestIndex));
}

// ---- The room ----

void Component_NGUI_ModalVictoryChestRoom::Describe(Fields<Component_NGUI_ModalVictoryChestRoom>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&Component_NGUI_ModalVictoryChestRoom::chestItems>();
    fields.Add<&Component_NGUI_ModalVictoryChestRoom::lootInfoButtons>();
}
void Component_NGUI_ModalVictoryChestRoom::Awake() {
    Chests::S().UpdatedChests.Add({this, &Component_NGUI_ModalVictoryChestRoom::RefreshChests});
}
void Component_NGUI_ModalVictoryChestRoom::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    LogInfo("[ORVELLE] Setting chests in chest room");
    RefreshChests();
}
void Component_NGUI_ModalVictoryChestRoom::CloseWindow() {
    PopupManager::RemoveFromQueue(k_room);
}
void Component_NGUI_ModalVictoryChestRoom::RefreshChests() {
    for (int i = 0; i < std::min(int(chestItems.size()), Chests::chestCount); ++i)
        chestItems[size_t(i)]->SetChest(i);
    for (int i = 0; i < std::min(int(lootInfoButtons.size()), Chests::chestCount); ++i)
        lootInfoButtons[size_t(i)]->SetType(LootInfoType(i), bool(Chests::At(i).Definition()));
}

// ---- The way there ----

void Component_NGUI_VictoryChestsEntryButton::Describe(
    Fields<Component_NGUI_VictoryChestsEntryButton>& fields) {
    using T = Component_NGUI_VictoryChestsEntryButton;
    fields.Add<&T::slider>().Add<&T::labelTimer>().Add("Timer", &T::m_timer);
    fields.Add<&T::labelNew>().Add<&T::labelReady>().Add("Marks", &T::m_marks);
    fields.Handler<&T::Event_Pressed>();
}

namespace {
struct InThisScene {
    Ref<Component_NGUI_VictoryChestsEntryButton> button;
};
}  // namespace

void Component_NGUI_VictoryChestsEntryButton::Awake() {
    SceneStatic<InThisScene>().button = this;
}

void Component_NGUI_VictoryChestsEntryButton::ShowChestHUD(bool shouldShowInLevel) {
    Ref<Component_NGUI_VictoryChestsEntryButton> button = SceneStatic<InThisScene>().button;
    if (!button) return;
    button->isButtonActive = !shouldShowInLevel;
    bool isShown = Chests::FeatureIsActive() && LevelDataManager::UnlockedRewardsYet() &&
                   (shouldShowInLevel || !Game::InAwayLevel());
    Show(button, isShown);
    if (!shouldShowInLevel || !isShown) return;
    // The other buttons disappeared when the level was won.
    Ref<Node> ways = button->GetNode()->Parent();
    for (const Ref<Node>& way : ways->Children()) Show(way, way == button->GetNode());
    Show(ways, true);
}
Ref<Node> Component_NGUI_VictoryChestsEntryButton::GetChestTransform() {
    Ref<Component_NGUI_VictoryChestsEntryButton> button = SceneStatic<InThisScene>().button;
    return button && button->GetNode()->IsActiveInTree() ? button->GetNode() : nullptr;
}

void Component_NGUI_VictoryChestsEntryButton::UpdateStatus() {
    static constexpr const char* k_marks[] = {"", "icons/lock", "icons/icon_clock", "icons/check"};
    int counts[std::size(k_marks)] = {};
    for (int i = 0; i < Chests::chestCount; ++i) {
        auto state = size_t(Chests::At(i).GetState());
        ++counts[state];
        if (size_t(i) < m_marks.size()) SetSprite(m_marks[size_t(i)], k_marks[state]);
    }
    bool isUnlocking = counts[size_t(VictoryChestState::Unlocking)],
         isReady = counts[size_t(VictoryChestState::Ready)];
    Show(labelReady, !isUnlocking && isReady);
    Show(labelNew, !isUnlocking && !isReady && counts[size_t(VictoryChestState::Locked)]);
}

void Component_NGUI_VictoryChestsEntryButton::Update() {
    UpdateStatus();
    const VictoryChestVO* unlocking = Chests::GetChestCurrentlyUnlocking();
    Show(m_timer, unlocking);
    if (unlocking) {
        ShowChestTime(*unlocking, slider, labelTimer);
    } else if (wasJustUnlocking && wasJustUnlocking->GetState() == VictoryChestState::Ready) {
        AudioManager::Play("SFX_VictoryChest_TimerHitsZero");
    }
    wasJustUnlocking = unlocking;
}

void Component_NGUI_VictoryChestsEntryButton::Event_Pressed() {
    if (isButtonActive) PopupManager::Show(k_room);
}
