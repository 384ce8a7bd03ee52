#include "loot/LootOrb.h"

#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

Ref<DrawnObject> LootOrb::Create(const std::string& prefabName, CreateReason reason) {
    Ref<DrawnObject> orb = DrawnObject::Create("Loot_Orb_1_Root", reason);
    if (!orb) return nullptr;
    orb->MakeImmuneToDeathOnCreation = true;
    AddTreasure(orb, prefabName);
    return orb;
}
Ref<DrawnObject> LootOrb::CreateFromInstance(Ref<DrawnObject> existing) {
    Ref<DrawnObject> orb = Create(existing->Definition->PrefabName, CreateReason::Default);
    if (orb) orb->SetRootPosition(existing->Position2D());
    return orb;
}
void LootOrb::AddTreasure(Ref<DrawnObject> orb, const std::string& prefabName) {
    orb->CustomLootBundle()->AddLoot(prefabName);
}
