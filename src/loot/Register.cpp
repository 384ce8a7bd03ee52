#include "loot/Register.h"

#include "core/game/SavedParts.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootListDefinition.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
<<<<<<< HEAD
#include "loot/WindLoot.h"
#include "save/engine/SaveFileKind.h"
=======
>>>>>>> game-core
#include "save/records/ProgressRecords.h"

void RegisterLoot() {
    RegisterComponent<LootOrb>();
<<<<<<< HEAD
    RegisterComponent<Component_WindCarried>();
    SaveFileKind::Register<SaveData_EggBank>("EggBank");
=======
    SavedParts<SaveData_EggBank>::Register(LoadScriptID::LoadEggBank, ZoSaveLoad::EGG_BANK);
>>>>>>> game-core
    LoadScript::Read(LoadScriptID::LootTables, &LootTable::LoadLootTables);
    LoadScript::Read(LoadScriptID::LootTables, &LootListDefinition::LoadPredefinedBundles);
    LoadScript::Read(LoadScriptID::LootTables,
                     [] { return LootAdsDefinition::LoadPredefinedBundlesStep(500); });
}
