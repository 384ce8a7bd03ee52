#include "loot/Register.h"

#include "core/game/SavedParts.h"
#include "data/RowReader.h"
#include "engine/core/Errors.h"
#include "engine/script/Console.h"
#include "engine/text/Numbers.h"
#include "loot/BoardOrbs.h"
#include "loot/Currencies.h"
#include "loot/CurrencyStorage_FixUp.h"
#include "loot/DailyChests.h"
#include "loot/EggNestChestMap.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootController.h"
#include "loot/LootListDefinition.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "loot/PermaCostIncManager.h"
#include "loot/PickUps.h"
#include "loot/VictoryChestManager.h"
#include "loot/WindLoot.h"
#include "loot/eggbank/Register.h"
#include "loot/views/BubbleSettings.h"
#include "loot/views/Component_CurrencyBar.h"
#include "loot/views/Component_EnergyAppointment.h"
#include "loot/views/Component_NGUI_ModalConfirmPurchase.h"
#include "loot/views/Component_NGUI_ModalCurrencyInfo.h"
#include "loot/views/Component_UI_CurrencyLabel.h"
#include "loot/views/LockedChestTestGraphicSwap.h"
#include "loot/views/LootInformation.h"
#include "loot/views/RewardViews.h"
#include "loot/views/VictoryChestPurchase.h"
#include "loot/views/VictoryChestRoom.h"
#include "objects/behaviours/CustomCalls.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"

namespace {
using Words = std::vector<std::string>;

CurrencyID CurrencyNamed(const std::string& name) {
    if (auto currency = ParseEnum<CurrencyID>(name)) return *currency;
    throw RangeError("there is no currency " + name);
}

/// Registers a command for an amount of a currency: "earn Emblems 50".
template <void (*run)(CurrencyID, int)>
void AddWalletCommand(const char* name) {
    Console::AddCommand(name,
                        [](const Words& words) { run(CurrencyNamed(words.at(0)), Parse<int>(words.at(1))); });
}

template <CurrencyID currency>
void AddBalance() {
    Console::AddValue(EnumText(currency),
                      [] { return std::to_string(Currencies::GetCurrencyAmount(currency)); });
}

void RegisterVictoryChests() {
    RegisterComponent<Component_NGUI_LootInfoButton>();
    RegisterComponent<Component_NGUI_LevelLootWorldButton>();
    RegisterComponent<Component_NGUI_ModalLevelLoot>();
    RegisterComponent<Component_NGUI_RewardScrollItem>();
    RegisterComponent<Component_RewardObject>();
    RegisterComponent<Component_NGUI_VictoryChestRoom_ChestItem>();
    RegisterComponent<Component_NGUI_ModalVictoryChestRoom>();
    RegisterComponent<Component_NGUI_ModalVictoryChest_PurchaseConfirmationItem>();
    RegisterComponent<Component_NGUI_VictoryChestsEntryButton>();
    VictoryChestManager::Register();
    // wonchest NAME: puts it into the chest room.
    Console::AddCommand("wonchest",
                        [](const Words& words) { VictoryChestManager::AddNewChestToInventory(words.at(0)); });
}

void RegisterWallet() {
    RegisterVictoryChests();
    RegisterComponent<CurrencyStorage_FixUp>();
    RegisterComponent<Component_CurrencyBar>();
    RegisterComponent<Component_EnergyAppointment>();
    RegisterComponent<Component_NGUI_ModalConfirmPurchase>();
    RegisterComponent<Component_NGUI_ModalCurrencyInfo>();
    RegisterComponent<Component_NGUI_ModalEnergyInfo>();
    RegisterComponent<Component_UI_CurrencyCommon>();
    RegisterComponent<CurrencyUIText>();
    LoadScript::Read(LoadScriptID::Currencies, &Currencies::Init);
    // A saved wallet replaces these amounts.
    LoadScript::Read(LoadScriptID::LoadPlayerData, &Currencies::SetNewGameData);
    SavedParts<SaveData_PlayerData>::Add(&Currencies::SavePart, &Currencies::LoadPart);
    SavedParts<SaveData_PlayerData>::AddPairs(
        [](auto& saved, auto copy) { copy(saved.m_permaCostIncs, PermaCostIncManager::S()); });

    AddWalletCommand<[](CurrencyID currency, int amount) { Currencies::Credit(currency, amount); }>("earn");
    AddWalletCommand<[](CurrencyID currency, int amount) { Currencies::Charge(currency, amount); }>("spend");
    AddWalletCommand<[](CurrencyID currency, int amount) {
        Currencies::MakeSureCapIsAtLeast(currency, amount);
        Currencies::SetCurrencyAmount(currency, amount);
    }>("balance");
    AddWalletCommand<&Currencies::DEBUG_CheatCapTo>("cap");
    AddBalance<CurrencyID::Emblems>();
    AddBalance<CurrencyID::Stone>();
    AddBalance<CurrencyID::Premium>();
    AddBalance<CurrencyID::Sliver>();
    AddBalance<CurrencyID::Copper>();
    AddBalance<CurrencyID::Steam>();
    AddBalance<CurrencyID::Orbs>();
    AddBalance<CurrencyID::Energy>();
}
}  // namespace

void RegisterLoot() {
    AddBubbleOptions();
    RegisterComponent<LootOrb>();
    RegisterComponent<LootController>();
    ZoDailyChestsManager::Register();
    RegisterComponent<ComponentBubbleSettings>();
    RegisterComponent<Component_BubbleToggle>();
    RegisterComponent<OrbToggleVisible>();
    RegisterComponent<LockedChestTestGraphicSwap>();
    CustomCalls::Register("CustomCall_OnShowOrbsTapped", [](Ref<DrawnObject>, CallDetails) {
        LootController::AskToShowOrbs();
        return true;
    });
    Console::AddCommand("HideOrbs", [](const Words& words) { LootController::Toggle(words.at(0) == "yes"); });
    RegisterComponent<Component_WindCarried>();
    LootTable::Register();
    LootListDefinition::Register();
    LootAdsDefinition::Register();
    Console::AddCommand("ListLootOrb", [](const Words&) { BoardOrbs::ListLootOrb(); });
    Console::AddCommand("TapAllLootOrb", [](const Words&) { BoardOrbs::TapAllLootOrb().Forget(); });
    Console::AddCommand("MergeAllOrb", [](const Words&) { BoardOrbs::MergeAllOrb(); });
    RegisterTable<EggNestChestSet>(ExcelTextDatabase::kEggNestMap);
    LoadScript::Read(LoadScriptID::EggNestChestMap, &EggNestChestMap::Load);
    RegisterWallet();
    RegisterPickUps();
    RegisterEggBank();
}
