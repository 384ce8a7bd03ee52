#include "loot/Currencies.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>

#include "core/app/Context.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/LiveCalls.h"
#include "core/game/TableValues.h"
#include "data/FCConsts.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "loot/ChaliceTestManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/InnerMetrics.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/PlayerRecord.h"
#include "server/client/ServerBalances.h"
#include "services/AnalyticsTypes.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"

using C = CurrencyID;

namespace {
constexpr C k_counted[] = {C::Emblems,        C::Stone,        C::Premium,         C::Energy, C::Life,
                           C::Booster_Shovel, C::Booster_Bomb, C::Booster_Swapper, C::Sliver, C::Copper,
                           C::Steam,          C::Orbs,         C::EggStorage};

int Saturated(int64_t amount) {
    return int(std::clamp<int64_t>(amount, 0, INT_MAX));
}

int NewGameAmount(C currency) {
    const TableValues& table = TableValues::Get();
    switch (currency) {
        case C::Emblems: return 95;
        case C::Stone: return 30;
        case C::Premium:
            return int(
                Context::GetData(FCConsts::SETTINGS__CONTEXT_KEY, FCConsts::SETTINGS__KEY__INITIAL_GEM_AMOUNT)
                    .AsInt(200));
        case C::Energy: return ChaliceTestManager::GetChaliceStartingCount();
        case C::Life: return table.BaseLifeStorage;
        case C::Booster_Shovel: return table.Booster_Initial_Value_Shovel;
        case C::Booster_Bomb: return table.Booster_Initial_Value_Bomb;
        case C::Booster_Swapper: return table.Booster_Initial_Value_Swapper;
        default: return 0;
    }
}
}  // namespace

// ---- Beginning and saving ----

Currencies::Statics::Statics() {
    for (C currency : k_counted) CurrencyAmounts.Set(currency, 0);
}

void Currencies::Init() {
    if (S().loaded) return;
    constexpr int k_minute = 60, k_serverCap = 100;
    const TableValues& table = TableValues::Get();
    for (C currency : k_counted)
        S().CurrencyCaps.Set(currency, currency >= C::Sliver ? k_serverCap : table.BaseStorageOf(currency));
    S().CurrencyCaps.Set(C::Energy, ChaliceTestManager::GetChaliceCap());
    S().k_energyEveryNSeconds =
        ChaliceTestManager::GetChaliceRefreshDurationInSeconds(table.EnergyEveryNMinutes * k_minute);
    S().loaded = true;
}

void Currencies::SetNewGameData() {
    for (C currency : k_counted)
        if (currency < C::Sliver) {
            UpdateCurrencyAmount(currency, NewGameAmount(currency), true);
            DebugPrint(&DEBUG::PrintSaveLoadMessages, "A new game has {0} {1}", NewGameAmount(currency),
                       EnumText(currency));
        }
    S().s_nextEnergyTime.emplace(S().k_energyEveryNSeconds);
}
void Currencies::SetNewGameData_IndividualCurrency(C currency) {
    UpdateCurrencyAmount(currency, NewGameAmount(currency), false);
}

namespace {
/// Calls `visit` for each saved currency, with its amount and cap in the record.
void ForEachSaved(auto& record, auto visit) {
    visit(C::Emblems, record.m_emblems, record.m_cap_emblems);
    visit(C::Stone, record.m_stone, record.m_cap_stone);
    visit(C::Premium, record.m_premium, record.m_cap_premium);
    visit(C::Energy, record.m_energy, record.m_cap_energy);
}
}  // namespace

void Currencies::SavePart(SaveData_PlayerData& record) {
    ForEachSaved(record, [](C currency, int& amount, int& cap) {
        amount = GetCurrencyAmount(currency);
        cap = S().CurrencyCaps.Get(currency);
    });
    record.m_saveDataNextEnergyTimestamp = {};
    if (S().s_nextEnergyTime)
        record.m_saveDataNextEnergyTimestamp = S().s_nextEnergyTime->GetSaveDataObject();
}
void Currencies::LoadPart(const SaveData_PlayerData& record) {
    ForEachSaved(record, [](C currency, int amount, int cap) {
        S().CurrencyCaps.Set(currency, cap);
        SetCurrencyAmount(currency, amount);
    });
    if (record.m_saveDataNextEnergyTimestamp.m_timestamp)
        S().s_nextEnergyTime.emplace(record.m_saveDataNextEnergyTimestamp);
}

// ---- Questions ----

int Currencies::GetCurrencyAmount(C currency) {
    if (const int* amount = S().CurrencyAmounts.Find(currency)) return *amount;
    ReportFault("Unhandled Currency type in Currencies::GetCurrencyAmount() >> " + EnumText(currency));
    return 0;
}
int Currencies::GetCurrencyCap(C currency) {
    return S().CurrencyCaps.Get(currency) + (currency == C::Energy ? S().EnergyAdditional : 0);
}
bool Currencies::IsServerCurrency(C currency) {
    return currency == C::Premium || currency >= C::Sliver;
}
bool Currencies::IsFull(C currency) {
    return !IsServerCurrency(currency) && GetCurrencyAmount(currency) >= GetCurrencyCap(currency);
}
int Currencies::GetNumOfLeftToFill(C currency) {
    return std::max(GetCurrencyCap(currency) - GetCurrencyAmount(currency), 0);
}
bool Currencies::CanAfford(C currency, int cost) {
    if (currency == C::Premium && cost > 0 && !Game::CanMakePurchase()) return false;
    return GetCurrencyAmount(currency) >= cost;
}

namespace {
Ptr<Observable<int>> FindReactive(C currency) {
    Currencies::Statics& wallet = Currencies::S();
    switch (currency) {
        case C::Steam: return &wallet.ReactiveSteam;
        case C::EggStorage: return &wallet.ReactiveEggStorage;
        case C::Orbs: return &wallet.ReactiveOrbs;
        default: return nullptr;
    }
}
}  // namespace
Ptr<Observable<int>> Currencies::GetCurrencyReactive(C currency) {
    Ptr<Observable<int>> followed = FindReactive(currency);
    if (!followed) LogError("暂不支持货币单位:" + EnumText(currency));
    return followed;
}

const char* Currencies::CurrencyIconPrefab(C currency) {
    switch (currency) {
        case C::Emblems: return "Magic_Coin_1_Root";
        case C::Stone: return "Stone_1_Root";
        case C::Premium: return "Premium_1_Root";
        case C::Energy: return "Energy_1";
        case C::Life: return "Icon_Currency_Life";
        case C::Sliver: return "Silver_999_Root";
        case C::Copper: return "Copper_999_Root";
        case C::Steam: return "Steam_999_Root";
        case C::Orbs: return "Orbs_999_Root";
        case C::EggStorage: return "EggStorage_999_Root";
        default: return "";
    }
}
const char* Currencies::CurrencyIconSprite(C currency) {
    switch (currency) {
        case C::Emblems: return "currencies/icon_coin";
        case C::Stone: return "currencies/icon_stone";
        case C::Premium: return "currencies/icon_gem";
        case C::Energy: return "currencies/icon_energy";
        case C::Life: return "icons/icon_heart";
        case C::Sliver: return "currencies/icon_silver";
        case C::Copper: return "currencies/icon_copper";
        case C::Steam: return "currencies/icon_steam";
        case C::Orbs: return "currencies/icon_orbs";
        case C::EggStorage: return "currencies/icon_egg_points";
        default: return "";
    }
}
const char* Currencies::CurrencyName(C currency) {
    switch (currency) {
        case C::Emblems: return "Gold/BuyType_4";
        case C::Stone: return "Gold/BuyType_5";
        case C::Premium: return "Gold/BuyType_1";
        case C::Sliver: return "Gold/BuyType_2";
        case C::Copper: return "Gold/BuyType_3";
        case C::Steam: return "Gold/BuyType_7";
        case C::Orbs: return "Gold/BuyType_8";
        case C::EggStorage: return "Gold/BuyType_9";
        default: return "";
    }
}

// ---- Changing amounts ----

void Currencies::Store(C currency, int amount) {
    int* held = S().CurrencyAmounts.Find(currency);
    if (!held) return;
    *held = amount;
    if (Ptr<Observable<int>> followed = FindReactive(currency)) *followed = amount;
    UpdateShopPips();
    UpdateShopBanners();
}

int Currencies::UpdateCurrencyAmount(C currency, int64_t delta, bool isNewGame) {
    bool mayOverflow = currency == C::Energy && isNewGame;  // a new player starts with more than the cap
    if (delta > 0 && !mayOverflow && IsFull(currency)) return int(delta);
    int amount = Saturated(GetCurrencyAmount(currency) + delta), cap = GetCurrencyCap(currency);
    if (delta > 0 && amount > cap && !mayOverflow) {
        if (!IsServerCurrency(currency)) {
            Store(currency, cap);
            return amount - cap;
        }
        S().CurrencyCaps.Set(currency, amount);
    }
    Store(currency, amount);
    return 0;
}

void Currencies::SetCurrencyAmount(C currency, int newAmount, bool allowOverflowOfCap) {
    if (!S().CurrencyAmounts.Contains(currency))
        return ReportFault("there is no currency " + EnumText(currency));
    if (newAmount < 0) {
        ReportFault("Can't have a negative amount of currency: " + EnumText(currency));
        newAmount = 0;
    }
    int cap = GetCurrencyCap(currency);
    if (newAmount > cap && IsServerCurrency(currency)) {
        S().CurrencyCaps.Set(currency, newAmount);
    } else if (newAmount > cap && !allowOverflowOfCap) {
        ReportFault(fmt::format("Requesting a currency amount of : {} that exceeds the current cap: {}",
                                EnumText(currency), cap));
        newAmount = cap;
    }
    Store(currency, newAmount);
}

void Currencies::UpdateMoneyFromServer(const ServerBalances& balances) {
    SetCurrencyAmount(C::Sliver, balances.Sliver);
    SetCurrencyAmount(C::Copper, balances.Copper);
}
void Currencies::UpdateCurrenciesFromServer(const ServerBalances& balances) {
    UpdateMoneyFromServer(balances);
    SetCurrencyAmount(C::Steam, balances.Steam);
    SetCurrencyAmount(C::EggStorage, balances.EggStorage);
    SetCurrencyAmount(C::Orbs, balances.Orbs);
}

// ---- Earning and spending ----

namespace {
std::string CurrentLevelId() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level ? level->ID : "";
}

/// A part of a log line; empty for an empty value.
std::string Noted(std::string_view what, std::string_view value) {
    return value.empty() ? "" : fmt::format(",{}:{}", what, value);
}

void CountInLevel(C currency) {
    LevelStats& stats = LevelUtils::Stats();
    if (currency == C::Emblems) ++stats.coinsEarned;
    if (currency == C::Premium) ++stats.gemsEarned;
    if (currency == C::Stone) ++stats.stonesEarned;
    if (currency == C::Life) ++stats.lifeEarned;
}
}  // namespace

int Currencies::Credit(C currency, int delta) {
    return UpdateCurrencyAmount(currency, delta, false);
}

int Currencies::Credit(C currency, int delta, EnumEconEarnType type, const CreditSource& source) {
    int remainder = Credit(currency, delta);
    CountInLevel(currency);
    if (currency != C::Premium) return remainder;
    Ptr<MatchObjectDefinition> definition = source.definition;
    if (!definition && source.object) definition = source.object->Definition;
    std::string object = Noted("相关物品", definition ? std::string(definition->PrefabName) : "");
    if (source.object) object += fmt::format("-GUID:{}", source.object->Guid());
    LoggerManager::Logger().Debug(
        fmt::format("<span class=\"credit\">获得金叶{}</span> Reason:{}{}{}{},剩余:{}", delta, EnumText(type),
                    object, Noted("相关关卡", CurrentLevelId()), Noted("相关商品", source.product),
                    GetCurrencyAmount(currency)),
        LoggerManager::NetWorkCurrencyID);
    return remainder;
}

void Currencies::Charge(C currency, int delta) {
    UpdateCurrencyAmount(currency, -int64_t(delta), false);
    if (currency == C::Premium) InnerMetrics::S().GemsSpent += delta;
}

void Currencies::Charge(C currency, int delta, EnumEconSpendType type, const ChargePurpose& purpose) {
    Charge(currency, delta);
    std::string level = purpose.level.empty() ? CurrentLevelId() : purpose.level;
    if (currency == C::Premium) {
        std::string object = purpose.definition ? std::string(purpose.definition->PrefabName) : "";
        LoggerManager::Logger().Debug(
            fmt::format("<span class=\"charge\">花费金叶{}</span> Reason:{}{}{},剩余:{}", delta,
                        EnumText(type), Noted("相关物品", object), Noted("相关关卡", level),
                        GetCurrencyAmount(currency)),
            LoggerManager::NetWorkCurrencyID);
    }
    ZoAnalyticsHelper::SendEconSpendEvent(currency, type, level, purpose.definition, purpose.itemIID, delta,
                                          purpose.objectName, purpose.objectFID);
}

// ---- Caps ----

void Currencies::UpdateCurrencyCap(C currency, int delta, bool decreaseCurrencyIfCapSinksBelowIt) {
    int cap = Saturated(int64_t(S().CurrencyCaps.Get(currency)) + delta);
    int base = TableValues::Get().BaseStorageOf(currency);
    if (cap < base) {
        ReportFault(
            fmt::format("Trying to reduce currency cap below the base starting value: {}. Request cap: {}",
                        EnumText(currency), cap));
        cap = base;
    }
    DebugPrint(&DEBUG::PrintCurrencyCapUpdates, "The cap of {0} was {1} and is {2}", EnumText(currency),
               S().CurrencyCaps.Get(currency), cap);
    S().CurrencyCaps.Set(currency, cap);
    if (delta < 0 && decreaseCurrencyIfCapSinksBelowIt && currency != C::Premium &&
        cap < GetCurrencyAmount(currency))
        SetCurrencyAmount(currency, cap);
}

void Currencies::MakeSureCapIsAtLeast(C currency, int cap) {
    if (S().CurrencyCaps.Get(currency) < cap) S().CurrencyCaps.Set(currency, cap);
}

void Currencies::DEBUG_CheatCapTo(C currency, int cap) {
    S().CurrencyCaps.Set(currency, cap);
    if (currency != C::Premium && GetCurrencyAmount(currency) > cap) SetCurrencyAmount(currency, cap);
}

// ---- Views ----

namespace {
Task<> ShowThenPremiumMenu(Shared<ModalDialogDefinition> dialog, bool fromShop, bool fromOffer) {
    co_await PopupManager::ShowAsync(dialog);
    LiveCalls::Get().ShowPremiumMenu(fromShop, fromOffer);
}
}  // namespace

void Currencies::ShowNotEnoughPremiumCurrency(bool openUberShopAfterComplete,
                                              bool openCRMOfferAfterComplete) {
    namespace Texts = ScriptLocalization::Script;
    if (!Game::CanMakePurchase())
        return PopupManager::Show(ModalGeneric1ButtonDefinition::Create(
            Texts::Dialog_CannotSpendGemsChild_Title(), Texts::Dialog_CannotSpendGemsChild_Body()));
    auto dialog = ModalGeneric1ButtonDefinition::Create(Texts::Dialog_NotEnoughGems_Title(),
                                                        Texts::Dialog_NotEnoughGems_Body());
    dialog->ConfirmButtonLabel = Texts::Button_Hail();
    ShowThenPremiumMenu(dialog, openUberShopAfterComplete, openCRMOfferAfterComplete).Forget();
}

namespace {
bool IsLevelPlayed() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && level->m_state != LevelStateID::Complete;
}
}  // namespace

void Currencies::UpdateShopPips() {
    if (IsLevelPlayed()) S().ShopPips.CallEach("ShopPips");
}

void Currencies::UpdateShopBanners() {
    if (!IsLevelPlayed() || !Game::InAHomeArea()) return;
    for (C currency : {C::Emblems, C::Stone})
        if (IsFull(currency)) InLevel_UIEventHandler::ShowSpendBanner(currency);
}

List<std::string> Currencies::GetCurrencyRewards(const Map<int, ObjectName>& currencyToPrefabDict,
                                                 int targetCurrency) {
    List<int> worths;
    for (const auto& entry : currencyToPrefabDict)
        if (entry.key > 0) worths.Add(entry.key);
    worths.Sort([](int a, int b) { return a > b; });
    List<std::string> rewards;
    for (int worth : worths) {
        for (int left = targetCurrency / worth; left > 0; --left) rewards.Add(currencyToPrefabDict.At(worth));
        targetCurrency %= worth;
    }
    return rewards;
}
