#include "features/eggstorage/EggStorageDialogs.h"

#include <algorithm>

#include "core/game/TableValues.h"
#include "engine/core/Waits.h"
#include "engine/files/Preferences.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "loot/Currencies.h"
#include "popups/Component_PopupBtn.h"

namespace {
EggStorageMgr& Storage() {
    return EggStorageMgr::GetInstance();
}
}  // namespace

// ---- Cells for points ----

void Component_NGUI_EggStorageConfirm::Describe(Fields<Component_NGUI_EggStorageConfirm>& fields) {
    using T = Component_NGUI_EggStorageConfirm;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Toggle>().Require<&T::Body>().Require<&T::StoragePoint>();
    fields.Handler<&T::Confirm>();
}
void Component_NGUI_EggStorageConfirm::Start() {
    constexpr const char* k_batch = "ES_UnlockCellBatch";
    SetChosen(Toggle, Preferences::GetInt(k_batch) != 0);
    Toggle->Changed.Add({this, [this](bool isBatch) {
                             Preferences::SetInt(k_batch, isBatch);
                             Preferences::SaveSoon();
                             Refresh();
                         }});
    Currencies::S().ReactiveEggStorage.Subscribe({this, [this](int) { Refresh(); }});
}
void Component_NGUI_EggStorageConfirm::Refresh() {
    _batchSize = Toggle->IsChosen() ? std::max(Storage().GetMaxCellUnlocked(), 1) : 1;
    SetText(StoragePoint, std::to_string(Currencies::GetCurrencyAmount(CurrencyID::EggStorage)));
    SetText(Body, Format(Localization::Get("Misc/Eggs_BuyCells"),
                         _batchSize * TableValues::Get().EggStorage_CellUnlockCost, _batchSize));
}
void Component_NGUI_EggStorageConfirm::Confirm() {
    Storage().ConfirmUnlock(Storage().StorageData.TotalSize + _batchSize).Forget();
    ConfirmButtonPressed();
}

// ---- Options ----

void Component_NGUI_EggStorageSetting::Describe(Fields<Component_NGUI_EggStorageSetting>& fields) {
    using T = Component_NGUI_EggStorageSetting;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::MergeInDragonBook>().Require<&T::ExitConfirm>();
    fields.Require<&T::LocateConfirm>();
}
void Component_NGUI_EggStorageSetting::Start() {
    auto bind = [](const Ref<UiToggle>& toggle, Observable<bool>& option) {
        option.Subscribe({toggle, [toggle](bool isOn) { SetChosen(toggle, isOn); }});
        toggle->Changed.Add({&Storage(), [&option](bool isOn) {
                                 option = isOn;
                                 Storage().SaveSetting();
                             }});
    };
    EggStorageSetting& setting = Storage().eggStorageSetting;
    bind(MergeInDragonBook, setting.MergeInBook);
    bind(ExitConfirm, setting.ExitConfirm);
    bind(LocateConfirm, setting.LocateConfirm);
}

// ---- Many eggs ----

void Component_NGUI_ESAutoSelect::Describe(Fields<Component_NGUI_ESAutoSelect>& fields) {
    using T = Component_NGUI_ESAutoSelect;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::SelectAll>().Require<&T::Label_Body>();
    fields.Require<&T::Label_InGround>();
    fields.Require<&T::Lable_StorageRemind>();
    fields.Handler<&T::Refresh>().Handler<&T::Confirm>();
}
void Component_NGUI_ESAutoSelect::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    Refresh();
    CloseLater().Forget();
}
/// The magic runs on meanwhile, so the time shown is soon wrong.
Task<> Component_NGUI_ESAutoSelect::CloseLater() {
    constexpr double k_patience = 100;  // seconds
    co_await Delay(k_patience, Ref<Object>(this));
    if (m_definition) CloseButtonPressed();
}
void Component_NGUI_ESAutoSelect::Refresh() {
    constexpr int k_most = 30;
    int onBoard = EggStorageMgr::GetEggsCountOnGround(), free = Storage().StorageData.GetEmptyCnt();
    int minutes = int(std::max<int64_t>(MagicPoolMgr::Instance().GetActiveRemindTime() + 59, 0) / 60);
    _finalNum = std::min({onBoard, free, minutes});
    if (!SelectAll->IsChosen()) _finalNum = std::min(_finalNum, k_most);
    SetText(Label_InGround, std::to_string(onBoard));
    SetText(Lable_StorageRemind, std::to_string(free));
    SetText(Label_Body, Format(Localization::Get("Misc/Eggs_StoreMany"), _finalNum, _finalNum));
}
void Component_NGUI_ESAutoSelect::Confirm() {
    Storage().QuickEnterEggWithServer(_finalNum).Forget();
    ConfirmButtonPressed();
}

// ---- Over the boat ----

void Component_NGUI_ESQuickAction::Describe(Fields<Component_NGUI_ESQuickAction>& fields) {
    using T = Component_NGUI_ESQuickAction;
    fields.Require<&T::_toggle>().Require<&T::btn>();
}
void Component_NGUI_ESQuickAction::Start() {
    Storage().ContinuesEnter.Subscribe({this, [this](bool isOn) { SetChosen(_toggle, isOn); }});
    _toggle->Changed.Add({this, &Component_NGUI_ESQuickAction::OnToggle});
    btn->GetComponent<Component_PopupBtn>()->filter = [] { return Storage().CheckHasEnoughSpace(1); };
}
void Component_NGUI_ESQuickAction::OnToggle(bool isOn) {
    Storage().ContinuesEnter = isOn;
}
