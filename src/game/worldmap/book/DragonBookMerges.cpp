#include "worldmap/book/DragonBookMerges.h"

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "creatures/Monster.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "worldmap/DragonBreedLoader.h"

bool DragonBookMerges::IsTypeMergeableFromDragonBook(const MatchObjectDefinition& kind) {
    if (kind.IsAMonsterDef()) return true;
    for (const DragonBreed& breed : DragonBreedLoader::S().breeds)
        if (kind.IsEgg && breed.id == kind.m_locKey_Chain) return true;
    return false;
}

int DragonBookMerges::CountMergesForDragonBookPIP() {
    int enough = GameSettings::S().PreferDragonMerge5 ? 5 : 3;
    Map<Ptr<MatchObjectDefinition>, int> counts;
    for (const auto& [kind, objects] : DrawnObject::Here().DrawnObjectLists) {
        if (!kind || !kind->MatchRecipe || !IsTypeMergeableFromDragonBook(*kind)) continue;
        int& count = counts.GetOrAdd(kind);
        for (const Ref<DrawnObject>& object : objects)
            count += count < enough && object && object->IsMergeableFromDragonBookUI();
    }
    for (const auto& dragon : Monster::S().InActiveMonsters)
        if (dragon.value.Definition && dragon.value.Definition->MatchRecipe && dragon.value.CanMerge())
            ++counts.GetOrAdd(dragon.value.Definition);
    EggStorageMgr& storage = EggStorageMgr::GetInstance();
    if (Game::InHomeCampArea() && storage.eggStorageSetting.MergeInBook)
        for (Ptr<MatchObjectDefinition> egg : storage.StorageData.EggsInStorage)
            if (egg && egg->MatchRecipe && IsTypeMergeableFromDragonBook(*egg)) ++counts.GetOrAdd(egg);
    int kinds = 0;
    for (const auto& kind : counts) kinds += kind.value >= enough;
    return kinds;
}
