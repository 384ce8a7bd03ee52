// What the machine does for a price. After each wait, the object, the camp or the game may be gone: then the
// price is refunded, now or later.
#include <algorithm>

#include "ads/ReRir.h"
#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/OrbMachineAreaMgr.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orbmachine/OrbMachineToBubbleMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "foundation/GlobalHelpers.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/LootOrb.h"
#include "objects/merge/BusyObjects.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "rewards/InTime.h"
#include "server/client/Fen_Server.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;
using enum OrbMachineSettingsEnum;

namespace {
constexpr int k_minutesForOrb = 2;  // of magic per bubble

Fen_Server& Server() {
    return Fen_Server::GetInstance();
}
CancelToken LevelEnd() {
    return Game::S().CurrentLevel->GetLevelEndCancellationTokenSource();
}
void SaveSoon() {
    if (Game::S().CurrentLevel) Game::S().CurrentLevel->ForceAutoSave();
}
}  // namespace

// ---- Things into bubbles ----

Task<OrbMachineMgr::Answer> OrbMachineMgr::SendMakeOrbSingle2Server(QuickEggOrder order, float minTime,
                                                                    bool quiet) {
    if (!co_await ServerOrderMgr::Open(order)) co_return Answer::Refused;
    auto answer = co_await InTime(Server().MakeOrbSingle(order, minTime, quiet));
    if (!answer) {
        ToastMgr::Toast(Texts::Server_TimeOut());
        co_return Answer::TimedOut;
    }
    if (!*answer) co_return Answer::Refused;
    Currencies::SetCurrencyAmount(CurrencyID::Steam, (*answer)->Steam);
    co_return Answer::Paid;
}

/// Also settles orders that were never paid: whether an unanswered request arrived is unknown.
Task<> OrbMachineMgr::RefundMakeOrbOrder(QuickEggOrder order) {
    auto balances = co_await Server().RefundMakeOrbOrder(order);
    if (!balances) co_return;
    Currencies::SetCurrencyAmount(CurrencyID::Steam, balances->Steam);
    ServerOrderMgr::Drop(order.OrderId);
}

void OrbMachineMgr::ToBubbleSingleOnly(const Ref<DrawnObject>& object) {
    if (LootOrb::CreateFromInstance(object)) object->DestroyDrawnObject(DeathReasonID::ToBubble);
}

void OrbMachineMgr::CheckBubbleMode() {
    auto& mode = OrbMachineToBubbleMgr::Instance();
    if (Currencies::GetCurrencyAmount(CurrencyID::Steam) > 0 || !mode.InBubbleMode) return;
    mode.SetToBubbleMode(false);
    auto note = ModalGeneric1ButtonDefinition::CreatePlain(Texts::MakeOrbStop());
    note->IsUnexpected = true;  // the player may already be tapping the next thing
    PopupManager::Show(note);
}

Task<> OrbMachineMgr::ToBubbleAction(Ref<DrawnObject> object) {
    if (Asks(MakeOrb_SingleConfirm)) {
        if (!co_await Ask("OneBubbleChange", Texts::BM_MakeBubbleTips1(), BalanceText(CurrencyID::Steam),
                          object->PrefabName))
            co_return;
        if (!object || !CanBecomeOrb(*object)) co_return;
    }
    CancelToken levelEnd = LevelEnd();
    QuickEggOrder order = ServerOrderMgr::Create(QuickEggOrder::k_makeOrb, std::to_string(object->Guid()), 1);
    BusyObjects busy({object});
    Answer answer = co_await SendMakeOrbSingle2Server(order, 0, true);
    busy.Release();
    if (answer == Answer::Paid && !levelEnd.IsCancelled() && object && CanBecomeOrb(*object)) {
        ToBubbleSingleOnly(object);
        ServerOrderMgr::Settle(order.OrderId);
        OrbMachineToBubbleMgr::Instance().ToOrbComplete();
    } else {
        co_await RefundMakeOrbOrder(order);
    }
    CheckBubbleMode();
}

Task<> OrbMachineMgr::StartMakeOrbChain(Ref<DrawnObject> object) {
    if (object->InLockMode()) co_return ToastMgr::Toast(Texts::CannotLock1());
    if (object->IsBusy()) co_return DrawnObject::ShowBusy();  // otherwise the film could be for nothing
    CancelToken levelEnd = LevelEnd();
    Ptr<MatchObjectDefinition> kind = m_activeDefinition = object->Definition;
    if (!co_await PopupManager::ShowAsync(ModalDialogDefinition::Create("ModalDialog_MakeBubbleTips2")))
        co_return;
    auto isWatched =
        co_await ReRir::ShowRewardVideoWithPopupNew(Localization::Get("Ads/MakeOrbForAds"), "MakeOrbM");
    if (!isWatched.value_or(false)) co_return;
    if (levelEnd.IsCancelled()) co_return LogInfo("提前离开场景, 广告次数/银叶 不退");

    bool onlySame = MachineData.MakeOrbSameDefinition;
    List<Ref<DrawnObject>> objects = QuerySameChainObjects(kind, onlySame);
    int count = std::min(objects.Count(), Currencies::GetCurrencyAmount(CurrencyID::Steam));
    if (count < 1) co_return CheckBubbleMode();
    BusyObjects busy(objects, count);
    QuickEggOrder order = ServerOrderMgr::Create(QuickEggOrder::k_makeOrb, kind->PrefabName, count);
    PopupManager::ShowLoadingPanel("loading...");
    Answer answer = co_await SendMakeOrbSingle2Server(order, 0.2f, false);
    PopupManager::HideLoadingPanel();
    busy.Release();
    if (answer == Answer::TimedOut) co_return;
    if (answer == Answer::Paid && !levelEnd.IsCancelled()) {
        objects = QuerySameChainObjects(kind, onlySame);
        for (int i = 0; i < std::min(count, objects.Count()); ++i) ToBubbleSingleOnly(objects[i]);
        if (!objects.IsEmpty()) ServerOrderMgr::Settle(order.OrderId);
        OrbMachineToBubbleMgr::Instance().ToOrbComplete();
    }
    CheckBubbleMode();
    SaveSoon();
}

// ---- Bubbles into the machine ----

Task<> OrbMachineMgr::RefundAddMachineOrder(QuickEggOrder order) {
    MagicPoolAction answer = co_await Server().RefundAddMachineOrder(order);
    if (!MagicPoolMgr::CheckMPResult(answer)) co_return;
    if (answer.Result) MagicPoolMgr::Instance().SetMagicAction(*answer.Result);
    ServerOrderMgr::Drop(order.OrderId);
}

/// Also false if the player has left the camp: then the magic is refunded.
Task<bool> OrbMachineMgr::Add2MachineServer(QuickEggOrder order) {
    CancelToken levelEnd = LevelEnd();
    if (!co_await ServerOrderMgr::Open(order)) co_return false;
    auto answer = co_await InTime(Server().AddOrb2Machine(order));
    if (!answer || !MagicPoolMgr::CheckMPResult(*answer)) co_return false;
    if (levelEnd.IsCancelled()) {
        co_await RefundAddMachineOrder(order);
        co_return false;
    }
    if (answer->Result) MagicPoolMgr::Instance().SetMagicAction(*answer->Result);
    co_return true;
}

void OrbMachineMgr::AddSingleBundle(const Ref<DrawnObject>& orb) {
    MachineData.AddBundle2List(Make<LootBundle>(orb->m_customLootBundle->GetSaveDataObject()));
    m_hasChanged = true;
    if (_drawnShip) Globals::Convert2IconFly2Target(orb, _drawnShip, 0.3f, true);
    orb->DestroyDrawnObject(DeathReasonID::ToStorage);  // at once, even if a popup has stopped the board
}

bool OrbMachineMgr::RefuseToAdd(const Ref<DrawnObject>& orb) const {
    if (orb->IsBusy()) {
        DrawnObject::ShowBusy();
        return true;
    }
    if (!CheckOrbMachineIsMax()) return false;
    PopupManager::Show(ModalGeneric2ButtonDefinition::Create(
        Localization::Get("Dialogs/Settings_OpenTipsButton"), Texts::NotEnough2AddMachine()));
    return true;
}

Task<> OrbMachineMgr::StartAddOrb2Machine(Ref<DrawnObject> orb) {
    if (RefuseToAdd(orb)) co_return;
    if (Asks(AddOrb_SignleConfirm)) {
        std::string inside = GlobalHelpers::FormatWithCommas(MachineData.OrbsCnt) + "/" +
                             GlobalHelpers::FormatWithCommas(OrbMachineMax);
        if (!co_await Ask("OneBubbleConfirm", Format(Texts::AddOrb2Machine(), k_minutesForOrb, 1), inside))
            co_return;
        if (!orb || !CanBeAdd2OrbMachine(*orb) || RefuseToAdd(orb)) co_return;
    }
    QuickEggOrder order = ServerOrderMgr::Create(QuickEggOrder::k_addOrb, std::to_string(orb->Guid()),
                                                 k_minutesForOrb, std::atoi(MagicPoolMgr::k_orbMachine));
    CancelToken levelEnd = LevelEnd();
    BusyObjects busy({orb});
    AddTempOrb();
    bool isPaid = co_await Add2MachineServer(order);
    if (!levelEnd.IsCancelled()) RemoveTempOrb();  // the next visit starts counting afresh
    busy.Release();
    if (!isPaid || !orb || !CanBeAdd2OrbMachine(*orb)) co_return;
    AddSingleBundle(orb);
    ServerOrderMgr::Settle(order.OrderId);
}

Task<> OrbMachineMgr::ShowAddMachinePanel(Ref<DrawnObject> orb) {
    if (RefuseToAdd(orb)) co_return;
    CancelToken levelEnd = LevelEnd();
    Ptr<MatchObjectDefinition> kind = m_activeDefinition =
        MatchObjectDefinition::Find(orb->m_customLootBundle->GetPrefabNameAtIndex(0));
    if (!kind) co_return;
    if (!co_await PopupManager::ShowAsync(ModalDialogDefinition::Create("ModalDialog_BubbleChoiceTips2")))
        co_return;
    auto fitting = [=, this] {
        return std::min({QuerySameOrbs(kind, MachineData.AddOrbMachineSameDefinition).Count(),
                         GetOrbMachineSpace(), GetMaxCountByTime()});
    };
    int count = fitting();
    if (count < 1) co_return;
    if (Asks(AddOrb_ChainConfirm)) {
        std::string question = Format(Texts::AddOrb2MachineChain(), k_minutesForOrb * count);
        if (!co_await Ask("BuyConfirm_Universal", question)) co_return;
        count = std::min(count, fitting());
        if (count < 1) co_return;
    }
    QuickEggOrder order =
        ServerOrderMgr::Create(QuickEggOrder::k_addOrb, kind->PrefabName, k_minutesForOrb * count,
                               std::atoi(MagicPoolMgr::k_orbMachine));
    BusyObjects busy(QuerySameOrbs(kind, MachineData.AddOrbMachineSameDefinition), count);
    AddTempOrb(count);
    PopupManager::ShowLoadingPanel("loading...");
    bool isPaid = co_await Add2MachineServer(order);
    PopupManager::HideLoadingPanel();
    if (!levelEnd.IsCancelled()) RemoveTempOrb(count);
    busy.Release();
    if (!isPaid) co_return;
    List<Ref<DrawnObject>> orbs = QuerySameOrbs(kind, MachineData.AddOrbMachineSameDefinition);
    for (int i = 0; i < std::min(count, orbs.Count()); ++i) AddSingleBundle(orbs[i]);
    if (!orbs.IsEmpty()) ServerOrderMgr::Settle(order.OrderId);
    SaveSoon();
}

// ---- Out of the machine ----

bool OrbMachineMgr::PutAshore(LootBundle& loot, bool isMerged) {
    if (!Game::InHomeCampArea()) return false;
    Ref<DrawnObject> orb =
        LootOrb::Create(loot, isMerged ? CreateReason::OrbMachineMerged : CreateReason::ExitOrbMachine);
    if (!orb) return false;
    orb->SetRootPosition(Vector2(GlobalDefine::Get().OrbMachinePosition));
    using enum OrbMachineAreaMgr::MachineAreaType;
    Globals::MoveDropToTargetPosition(orb,
                                      Vector2(OrbMachineAreaMgr::GetRandomPosition(isMerged ? Merge : Pick)));
    m_hasChanged = true;
    return true;
}

Task<bool> OrbMachineMgr::MergeOrbs() {
    auto isFull = [this] { return MachineData.OrbsCnt >= OrbMachineMax; };
    if (!isFull()) co_return false;
    if (Asks(MergeOrb_Confirm) && !co_await Ask("BuyConfirmNotext", Texts::MergeOrbConfirm()))
        co_return false;
    if (!isFull()) co_return false;
    CancelToken levelEnd = LevelEnd();
    QuickEggOrder order = ServerOrderMgr::Create(QuickEggOrder::k_mergeOrb, "merge", OrbMachineMax);
    PopupManager::ShowLoadingPanel("loading...");
    std::optional<ServerBalances> balances;
    if (co_await ServerOrderMgr::Open(order)) balances = co_await Server().MergeOrbs(order, 0.3f);
    PopupManager::HideLoadingPanel();
    if (!balances) co_return false;
    Currencies::SetCurrencyAmount(CurrencyID::Orbs, balances->Orbs);
    if (!isFull() || levelEnd.IsCancelled()) co_return false;
    LootBundle all;
    for (const Shared<LootBundle>& bundle : MachineData.BundlesInOrbMachine()) all.Merge(*bundle);
    if (!PutAshore(all, true)) co_return false;
    MachineData.Clear();
    ServerOrderMgr::Settle(order.OrderId);
    SaveSoon();
    co_return true;
}

Task<> OrbMachineMgr::ExitOrbMachine(Shared<LootBundle> bundle) {
    if (Asks(ExitOrb_Confirm)) {
        std::string name = bundle->GetPrefabNameAtIndex(0);
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
        if (!co_await Ask("BuyConfirm_Universal", Format(Texts::BM_OrbOutTips(), kind ? kind->Name() : name),
                          {}, name))
            co_return;
    }
    LootBundle loot(bundle->GetSaveDataObject());
    if (MachineData.BundlesInOrbMachine().Contains(bundle) && PutAshore(loot, false))
        MachineData.RemoveBundleFromList(bundle);
}
