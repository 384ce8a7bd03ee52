#include "loot/eggbank/Register.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "core/game/SavedParts.h"
#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "loot/eggbank/Component_NGUI_EggBankButton.h"
#include "loot/eggbank/JeweledEggs.h"
#include "loot/eggbank/Modal_DecisionEgg.h"
#include "loot/eggbank/Modal_EggBank.h"
#include "save/records/ProgressRecords.h"

void RegisterEggBank() {
    using Tables = ExcelTextDatabase;
    RegisterComponent<Component_EggBankItem>();
    RegisterComponent<Modal_EggBank>();
    RegisterComponent<Component_DecisionEggSelection>();
    RegisterComponent<Modal_DecisionEgg>();
    RegisterComponent<Component_NGUI_EggBankButton>();
    RegisterTable<ZoEggBankItemDropChanceData>(Tables::kEggBankDropRates);
    RegisterTable<ZoEggBankEggContentData>(Tables::kEggBankContent);
    RegisterTable<ZoEggBankMysteryEggLootData>(Tables::kEggBankMystery);
    LoadScript::Read(LoadScriptID::EggBankItemDropData, &ZoEggBankItemDropManager::Init);
    SavedParts<SaveData_EggBank>::Register(LoadScriptID::LoadEggBank, ZoSaveLoad::EGG_BANK);
    SavedParts<SaveData_EggBank>::Add(
        [](SaveData_EggBank& saved) { saved.CollectedEggs = ZoEggBankManager::GetEggNames(); },
        [](const SaveData_EggBank& saved) { ZoEggBankManager::LoadEggsFromSaveData(saved.CollectedEggs); });
    RegisterJeweledEggs();
    // fillbank NAME...: replaces the eggs in the bank.
    Console::AddCommand("fillbank", [](const std::vector<std::string>& names) {
        ZoEggBankManager::LoadEggsFromSaveData(names);
        ZoEggBankManager::ConfirmUpdate();
    });
    Console::AddValue("eggs",
                      [] { return fmt::format("{}", fmt::join(ZoEggBankManager::GetEggNames(), " ")); });
}
