#include "creatures/Register.h"

#include "core/game/SavedParts.h"
#include "creatures/Enemy.h"
#include "creatures/Monster.h"
#include "save/records/OwnedMonstersRecord.h"

void RegisterCreatures() {
    RegisterComponent<Monster>();
    RegisterComponent<Enemy>();
    SavedParts<SaveData_OwnedMonsters>::Register(LoadScriptID::LoadAllOwnedMonsters, ZoSaveLoad::MONSTERS);
}
