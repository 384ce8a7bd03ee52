#include "features/orbmachine/Component_LootDetailModel.h"

#include <algorithm>

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "features/orbmachine/Component_LootDetailItem.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "loot/BoardOrbs.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/BusyObjects.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "server/client/Fen_Server.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

void Component_LootDetailModel::Register() {
    CustomCalls::Register("CustomCall_ShowBundleDetail", [](Ref<DrawnObject> orb, CallDetails) {
        if (!Game::InAHomeArea() || !GameSettings::S().ShowOrbInfo || !orb->HasCustomLoot() ||
            !orb->m_customLootBundle->NeedConfirm())
            return false;
        PopupManager::Show(Make<LootDetailDefinition>(orb));
        return true;
    });
}

void Component_LootDetailModel::Describe(Fields<Component_LootDetailModel>& fields) {
    using T = Component_LootDetailModel;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Grid>().Require<&T::LootCnt>().Require<&T::TipsForSingle>();
    fields.Require<&T::StatusToggle>().Require<&T::SortCost>().Require<&T::SortButton>();
    fields.Require<&T::CrachAllBundlesButton>();
    fields.Require<&T::NormalContainer>().Require<&T::ChosenContainer>();
    fields.Handler<&T::OnStatus>().Handler<&T::OpenChosen>();
    fields.Handler<&T::OpenAll>().Handler<&T::CrackAllBundles>();
    fields.Handler<&T::Sort>();
}

void Component_LootDetailModel::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    drawnObject = definition.As<LootDetailDefinition>()->targetLoot;
    SetText(SortCost, std::to_string(TableValues::Get().OrbView_SortingCost));
    Show(TipsForSingle, GameSettings::S().CrackSingle);
    Show(CrachAllBundlesButton, GameSettings::S().CrackAll);
    SetChosen(StatusToggle, false);
    ResetOrbs();
}

void Component_LootDetailModel::ResetOrbs() {
    if (!drawnObject) return;
    List<std::string> names = drawnObject->m_customLootBundle->GetAllItems();
    SetText(LootCnt, std::to_string(names.Count()));
    Show(SortButton, names.Count() > 1);
    items = FillRows<Component_LootDetailItem>(
        Grid, "Bubble_Choice", names, [this](Component_LootDetailItem& item, const std::string& name) {
            item.ShowPrefab(name);
            item.onClick = {this, &Component_LootDetailModel::OnItem};
        });
    OnStatus(StatusToggle->IsChosen());
}

// ---- Letting things out ----

void Component_LootDetailModel::OnStatus(bool canChoose) {
    for (const auto& item : items) item->UpdateStatus(canChoose);
    Show(NormalContainer, !canChoose);
    Show(ChosenContainer, canChoose);
}

void Component_LootDetailModel::OnItem(Ref<Component_LootDetailItem> item) {
    if (StatusToggle->IsChosen()) return item->Choose(!item->IsChosen());
    if (!GameSettings::S().CrackSingle) return item->ShowInfoForBonusItem();
    items.Count() == 1 ? OpenAll() : Open({item->PrefabName()});
}

void Component_LootDetailModel::OpenChosen() {
    List<std::string> names;
    for (const auto& item : items)
        if (item->IsChosen()) names.Add(item->PrefabName());
    if (names.IsEmpty()) return ToastMgr::Toast(Texts::BubbleUI_4());
    names.Count() == items.Count() ? OpenAll() : Open(names);
}
void Component_LootDetailModel::OpenAll() {
    if (IsClosing()) return;
    m_definition->TryClosePanel();
    if (drawnObject) drawnObject->TriggerTapBehavior(TapBehaviorInput::Default);
}
void Component_LootDetailModel::CrackAllBundles() {
    BoardOrbs::DropAllOrbs(Texts::BubbleUI_5());
}

void Component_LootDetailModel::Open(const List<std::string>& names) {
    if (IsClosing()) return;
    m_definition->TryClosePanel();
    if (!drawnObject || drawnObject->IsBusy()) return DrawnObject::ShowBusy();
    Shared<LootBundle> bundle = drawnObject->m_customLootBundle;
    for (const std::string& name : names) {
        Ref<DrawnObject> thing = bundle->TryDropOne_CheckFreeCells(name);
        if (!thing) {
            ToastMgr::Toast(Texts::Info_NotEnoughSpace());
            break;
        }
        Vector2 place = drawnObject->DrawnObjectPosition();
        thing->SetRootPosition(thing->Definition->SpawnAtSpawnersRoot ? drawnObject->Position2D() : place);
        Globals::SwoopDropToFreeMetaCell(thing);
    }
    bundle->TriggerChanged();
}

// ---- In order ----

Task<> Component_LootDetailModel::SortOrb() {
    Ref<DrawnObject> orb = drawnObject;
    if (!orb) co_return;
    if (orb->IsBusy()) co_return DrawnObject::ShowBusy();
    Shared<LootBundle> bundle = orb->m_customLootBundle;
    if (bundle->Sorted || bundle->Count() < 2) co_return ToastMgr::Toast(Texts::NeedNoSorting());
    int price = TableValues::Get().OrbView_SortingCost;
    if (!co_await OrbMachineMgr::Ask("BuyConfirm_CopperGears", Format(Texts::BV_SortingTips(), price),
                                     OrbMachineMgr::BalanceText(CurrencyID::Orbs)))
        co_return;
    if (!orb || orb->IsBusy() || bundle->Sorted) co_return;
    BusyObjects busy({orb});
    QuickEggOrder order =
        ServerOrderMgr::Create(QuickEggOrder::k_sortOrb, "orb_sort_" + std::to_string(orb->Guid()), 0);
    if (!co_await ServerOrderMgr::Open(order)) co_return ToastMgr::Toast(Texts::ES_E1());
    auto [balances, error] = co_await Fen_Server::GetInstance().CLCostMachine(order.OrderId);
    busy.Release();
    if (!balances) {
        // Whether an unanswered request arrived is unknown: it is settled later.
        if (error != "timeout") ServerOrderMgr::Drop(order.OrderId);
        co_return Fen_Server::ToastESError(*error);
    }
    Currencies::UpdateCurrenciesFromServer(*balances);
    if (!orb) co_return;
    bundle->Sort();
    ServerOrderMgr::Settle(order.OrderId);
    if (drawnObject != orb || !GetNode()) co_return;
    ToastMgr::Toast(Texts::SortingComplete());
    ResetOrbs();
}
