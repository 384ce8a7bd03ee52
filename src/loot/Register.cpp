#include "loot/Register.h"

#include "loot/LootOrb.h"

void RegisterLoot() {
    RegisterComponent<LootOrb>();
}
