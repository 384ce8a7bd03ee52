#include "loot/views/VictoryChestRoom.h"

#include "assets/PrefabDB.h"
#include "commerce/ModalConfirmPurchaseDefinition.h"
#include "core/game/Game.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "fx/motion/Tween.h"
#include "fx/sound/AudioManager.h"
#include "level/LevelDataManager.h"
#include "loot/VictoryChestManager.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/Ticket.h"
#include "ui/popups/PopupManager.h"

namespace Texts = ScriptLocalization::Script;
namespace Dialogs = ScriptLocalization::Dialogs;
using Chests = VictoryChestManager;

namespace {
constexpr const char* k_room = "ModalVictoryChestRoom";
}  // namespace

// ---- A chest ----

void Component_NGUI_VictoryChestRoom_ChestItem::Describe(
    Fields<Component_NGUI_VictoryChestRoom_ChestItem>& fields) {
    using T = Component_NGUI_VictoryChestRoom_ChestItem;
    fields.Add("Ticket", &T::m_ticket).Add("Thing", &T::m_thing).Add("Name", &T::m_name);
    fields.Add("Time", &T::m_time).Add("Word", &T::m_word).Add("Price", &T::m_price);
    fields.Add("PriceContainer", &T::m_priceContainer).Handler<&T::ChestPressed>();
}

void Component_NGUI_VictoryChestRoom_ChestItem::SetChest(int index) {
    chestIndex = index;
    ShowState();
}

void Component_NGUI_VictoryChestRoom_ChestItem::ShowState() {
    const VictoryChestVO& chest = Chests::S().chestsInventory[size_t(chestIndex)];
    VictoryChestState state = chest.GetState();
    Ptr<MatchObjectDefinition> kind = chest.Definition();
    bool isLocked = state == VictoryChestState::Locked,
         isWaiting = isLocked && Chests::IsUnlockingInProgress();
    bool costs = isWaiting || state == VictoryChestState::Unlocking;
    m_ticket->SetKind(!kind ? TicketKind::Grey : costs ? TicketKind::Orange : TicketKind::Green);
    if (m_thing)
        m_thing->SetSprite(kind ? PrefabDB::GetSpriteFromSpriteReference(kind->PrefabName) : nullptr);
    SetText(m_name, kind ? kind->Name() : "");
    Show(m_priceContainer, costs);
    SetText(m_price, kind ? std::to_string(kind->OnTapGemCost) : "");
    SetText(m_word, !kind      ? Dialogs::Chest_Room_Empty_Slot()
                    : costs    ? ""
                    : isLocked ? Dialogs::Chest_Room_Unlock()
                               : Texts::Chest_Room_Collect());
    SetText(m_time, !kind                               ? ""
                    : isWaiting                         ? Texts::Victory_Chest_Misc_2()
                    : isLocked                          ? TimeSpans::FormatWithUnits(chest.TimeToUnlock())
                    : state == VictoryChestState::Ready ? Texts::Victory_Chest_Misc_5()
                                                        : "");
}

void Component_NGUI_VictoryChestRoom_ChestItem::Update() {
    const VictoryChestVO& chest = Chests::S().chestsInventory[size_t(chestIndex)];
    if (!chest.m_hasStartedUnlocking || m_ticket->Kind() != TicketKind::Orange) return;
    if (chest.GetState() == VictoryChestState::Ready)
        Chests::S().UpdatedChests.CallEach("a victory chest");
    else
        SetText(m_time, TimeSpans::FormatWithUnits(chest.TimeToUnlockInSeconds()));
}

Task<> Component_NGUI_VictoryChestRoom_ChestItem::OpenForGems() {
    int index = chestIndex;
    Ptr<MatchObjectDefinition> kind = Chests::S().chestsInventory[size_t(index)].Definition();
    auto question = Make<ModalConfirmPurchaseDefinition>(Texts::Victory_Chest_Misc_1(), kind->Name(),
                                                         CurrencyID::Premium, kind->OnTapGemCost);
    question->FocalObject = kind->PrefabName;
    if (!co_await PopupManager::ShowAsync(PurchasePresets::PurchaseConfirmation(question))) co_return;
    const VictoryChestVO& chest = Chests::S().chestsInventory[size_t(index)];
    if (chest.Definition() != kind) co_return;
    PopupManager::RemoveFromQueue(k_room);             // it would come back and hide the chest
    if (chest.GetState() == VictoryChestState::Ready)  // while he was asked
        Chests::CollectChest(index, false);
    else
        Chests::TryOpenForGems(index);
}

void Component_NGUI_VictoryChestRoom_ChestItem::ChestPressed() {
    switch (Chests::S().chestsInventory[size_t(chestIndex)].GetState()) {
        case VictoryChestState::Empty: return;
        case VictoryChestState::Locked:
            if (Chests::IsUnlockingInProgress()) return OpenForGems().Forget();
            Chests::StartUnlocking(chestIndex);
            return AudioManager::Play("SFX_VictoryChest_TapUnlock");
        case VictoryChestState::Unlocking: return OpenForGems().Forget();
        case VictoryChestState::Ready:
            AudioManager::Play("SFX_VictoryChest_TapCollect");
            Chests::CollectChest(chestIndex, false);
            if (Game::InAHomeArea()) PopupManager::HideCurrent();
    }
}

// ---- The room ----

void Component_NGUI_ModalVictoryChestRoom::Describe(Fields<Component_NGUI_ModalVictoryChestRoom>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&Component_NGUI_ModalVictoryChestRoom::chestItems>();
}
void Component_NGUI_ModalVictoryChestRoom::Awake() {
    Chests::S().UpdatedChests.Add({this, &Component_NGUI_ModalVictoryChestRoom::RefreshChests});
}
void Component_NGUI_ModalVictoryChestRoom::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    RefreshChests();
}
void Component_NGUI_ModalVictoryChestRoom::RefreshChests() {
    for (int i = 0; i < std::min(int(chestItems.size()), Chests::chestCount); ++i)
        chestItems[size_t(i)]->SetChest(i);
}

// ---- The way there ----

void Component_NGUI_VictoryChestsEntryButton::Describe(
    Fields<Component_NGUI_VictoryChestsEntryButton>& fields) {
    using T = Component_NGUI_VictoryChestsEntryButton;
    fields.Add<&T::slider>().Add<&T::labelTimer>().Add("Timer", &T::m_timer);
    fields.Add<&T::labelNew>().Add<&T::labelReady>();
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
    // The other ways went when the level was won.
    Ref<Node> ways = button->GetNode()->Parent();
    for (const Ref<Node>& way : ways->Children()) Show(way, way == button->GetNode());
    Show(ways, true);
}
Ref<Node> Component_NGUI_VictoryChestsEntryButton::GetChestTransform() {
    Ref<Component_NGUI_VictoryChestsEntryButton> button = SceneStatic<InThisScene>().button;
    return button && button->GetNode()->IsActiveInTree() ? button->GetNode() : nullptr;
}

void Component_NGUI_VictoryChestsEntryButton::Update() {
    const VictoryChestVO* unlocking = Chests::GetChestCurrentlyUnlocking();
    Show(m_timer, unlocking);
    bool isReady = false, isLocked = false;
    for (const VictoryChestVO& chest : Chests::S().chestsInventory) {
        isReady |= chest.GetState() == VictoryChestState::Ready;
        isLocked |= chest.GetState() == VictoryChestState::Locked;
    }
    Show(labelReady, !unlocking && isReady);
    Show(labelNew, !unlocking && !isReady && isLocked);
    if (unlocking) {
        constexpr float k_TimerSliderPrefillValue = 0.01f;
        SetText(labelTimer, TimeSpans::FormatWithUnits(unlocking->TimeToUnlockInSeconds()));
        SetValue(slider, unlocking->GetRemainingTimePercentage() + k_TimerSliderPrefillValue);
    } else if (wasJustUnlocking) {
        AudioManager::Play("SFX_VictoryChest_TimerHitsZero");
    }
    wasJustUnlocking = unlocking;
}

void Component_NGUI_VictoryChestsEntryButton::Event_Pressed() {
    if (isButtonActive) PopupManager::Show(k_room);
}
