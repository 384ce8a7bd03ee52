#include "objects/farm/VezWorkManager.h"

#include "core/game/GameSettings.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "loot/Currencies.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/MonsterExtension.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "services/AnalyticsTypes.h"

using Is = MonsterStateID;

// ---- Getting to the land ----

namespace {
Ref<Monster> CallOut(const MonsterInfo& info) {
    bool isInside = info.StateID == Is::Relax;
    Ref<DrawnObject> found = DrawnObject::Here().GuidMap[isInside ? info.HouseID : info.Guid];
    if (!found) return nullptr;
    if (!isInside) return found->AsMonster();
    return found->m_homeComponent ? found->m_homeComponent->EjectRelaxerByGuid(info.Guid) : nullptr;
}

Task<bool> Walk(Ref<Monster> dragon, Ref<DrawnObject> land, bool wasInside) {
    dragon->SetToIdleIfInterruptible(true);
    dragon->MonsterState = Is::Temp;
    if (wasInside) co_await Delay(0.5, Ref<Object>(dragon));
    co_return co_await MonsterExtension::SetFarmingTask(dragon, land, GameSettings::S().FarmEffect);
}
}  // namespace

Task<> VezWorkManager::StartWork(Ref<DrawnObject> land, MonsterInfo info) {
    if (!land->CanFarming() || land->WorkBar->Status != WorkStatus::None) co_return;
    land->WorkBar->WaitMonster(info.Guid);
    Ref<Monster> dragon = CallOut(info);
    bool hasArrived = false;
    try {
        if (dragon) hasArrived = co_await Walk(dragon, land, info.StateID == Is::Relax);
    } catch (const CancelledError&) {
    } catch (...) {
        ReportCaughtError("a dragon's way to its work");
    }
    if (hasArrived && dragon && land && land->WorkBar) {
        std::string kind = dragon->Definition->PrefabName;
        dragon->StartFarming();
        dragon->SetActiveState(false, Is::Farming);
        land->WorkBar->StartWork(info.Guid, kind);
        co_return;
    }
    if (dragon && (dragon->MonsterState == Is::Temp || dragon->MonsterState == Is::WaitFarming)) {
        dragon->StopFarming();
        dragon->SetToIdle();
    }
    if (!land || !land->WorkBar) co_return;
    land->WorkBar->GiveUpWaiting();
    LogError(dragon ? "精灵未正常靠近工作的物品!!" : "无法找到对应精灵的DrawnObject!!");
}

// ---- Ending it sooner ----

Task<bool> VezWorkManager::Confirm() {
    if (GameSettings::S().UIToggleSetting != UIToggleSettingEnum::WorkQuickCompleteConfirm) co_return true;
    co_return co_await PopupManager::ShowAsync(ModalDialogDefinition::Create("ExConfirm"));
}

Task<std::optional<bool>> VezWorkManager::CompleteWorkWithResources(Ref<DrawnObject> land,
                                                                    CurrencyID currency, int cost,
                                                                    Ptr<const OrderDefinition> order) {
    if (!Currencies::CanAfford(currency, cost)) co_return false;
    bool isMeant = co_await Confirm();
    if (!isMeant || !land || !land->WorkBar || !land->WorkBar->CanSpeedUp()) co_return std::nullopt;
    if (!Currencies::CanAfford(currency, cost)) co_return false;
    Currencies::Charge(currency, cost, EnumEconSpendType::SPEEDUP,
                       {.definition = land->Definition, .itemIID = int64_t(land->Guid())});
    land->WorkBar->Event_SpeedUpWork(order->rewardValueType, order->rewardValue);
    co_return true;
}
