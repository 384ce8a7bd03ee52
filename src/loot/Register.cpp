#include "loot/Register.h"

#include "core/game/LoadScript.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootListDefinition.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/ProgressRecords.h"

void RegisterLoot() {
    RegisterComponent<LootOrb>();
    SaveFileKind::Register<SaveData_EggBank>("EggBank");
    LoadScript::Read(LoadScriptID::LootTables, &LootTable::LoadLootTables);
    LoadScript::Read(LoadScriptID::LootTables, &LootListDefinition::LoadPredefinedBundles);
    LoadScript::Read(LoadScriptID::LootTables,
                     [] { return LootAdsDefinition::LoadPredefinedBundlesStep(500); });
}
