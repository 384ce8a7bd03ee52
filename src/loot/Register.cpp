#include "loot/Register.h"

#include "loot/LootOrb.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/ProgressRecords.h"

void RegisterLoot() {
    RegisterComponent<LootOrb>();
    SaveFileKind::Register<SaveData_EggBank>("EggBank");
}
