#include "loot/CurrencyStorage_FixUp.h"

#include <fmt/format.h>

#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/services/ServiceLocator.h"
#include "data/FCConsts.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "save/store/IPersistencyService.h"

namespace {
IPersistencyService* Store() {
    return ServiceLocator::Instance().TryGetService<IPersistencyService>();
}
}  // namespace

void CurrencyStorage_FixUp::Start() {
    forceFix = Store() && !Store()->GetBool(FCConsts::SETTINGS__KEY__HOME_CAP_VALUE_FIX_EXECUTED);
}

void CurrencyStorage_FixUp::Update() {
    if (!Game::InAHomeArea() || Game::IsSimulationPaused()) return;
    m_secondsBetweenChecks.Update(Time::Delta());
    if (forceFix) {
        forceFix = false;
        CheckStorage();
        Store()->SetBool(FCConsts::SETTINGS__KEY__HOME_CAP_VALUE_FIX_EXECUTED, true);
    } else if (m_secondsBetweenChecks.Done()) {
        CheckStorage();
        m_secondsBetweenChecks.Reset();
    }
}

void CurrencyStorage_FixUp::CheckStorage() {
    CheckCoinStorageForType(CategoryID::CoinStorage, CurrencyID::Emblems);
    CheckCoinStorageForType(CategoryID::StoneStorage, CurrencyID::Stone);
}

void CurrencyStorage_FixUp::CheckCoinStorageForType(CategoryID storageBuildingCategory,
                                                    CurrencyID currencyID) {
    const auto* buildings = DrawnObject::Here().CategoryObjects.TryGetValue(storageBuildingCategory);
    if (!buildings) return;
    int cap = TableValues::Get().BaseStorageOf(currencyID);
    for (const Ref<DrawnObject>& building : *buildings)
        if (building) cap += int(building->Strength());
    int stored = Currencies::S().CurrencyCaps.Get(currencyID);
    if (cap != stored && Build::IsDevelopment())
        LogInfo(
            fmt::format("{} storage check. Have: {} [should have: {}]", EnumText(currencyID), stored, cap));
    Currencies::MakeSureCapIsAtLeast(currencyID, cap);
}
