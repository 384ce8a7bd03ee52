#include "loot/Register.h"

#include "core/game/SavedParts.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootListDefinition.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "loot/WindLoot.h"
#include "save/records/ProgressRecords.h"

void RegisterLoot() {
    RegisterComponent<LootOrb>();
    SavedParts<SaveData_EggBank>::Register(LoadScriptID::LoadEggBank, ZoSaveLoad::EGG_BANK);
    RegisterComponent<Component_WindCarried>();
    LoadScript::Read(LoadScriptID::LootTables, &LootTable::LoadLootTables);
    LoadScript::Read(LoadScriptID::LootTables, &LootListDefinition::LoadPredefinedBundles);
    LoadScript::Read(LoadScriptID::LootTables,
                     [] { return LootAdsDefinition::LoadPredefinedBundlesStep(500); });
}
