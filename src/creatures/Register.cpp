#include "creatures/Register.h"

#include "creatures/Enemy.h"
#include "creatures/Monster.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/OwnedMonstersRecord.h"

void RegisterCreatures() {
    RegisterComponent<Monster>();
    RegisterComponent<Enemy>();
    SaveFileKind::Register<SaveData_OwnedMonsters>("_ownedMonsters");
}
