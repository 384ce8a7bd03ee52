#include "board/friendcamp/DragonCatalog.h"

#include <algorithm>

#include "foundation/RandomExtensions.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "save/records/OwnedMonstersRecord.h"

DragonCatalog DragonCatalog::CreateCatalog(const SaveData_OwnedMonsters& monsters) {
    constexpr int k_highestLowLevel = 4;
    DragonCatalog all;
    for (const auto& [guid, dragon] : monsters.OwnedMonsters) {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(dragon.m_prefabName);
        if (!kind || !dragon.m_monsterData || !dragon.m_monsterData->IsAtHome()) continue;
        RarityID rarity = kind->Rarity ? kind->Rarity->Rareness : RarityID::NONE;
        DragonGroup& group = rarity == RarityID::Common  ? all.lowRarity
                             : rarity == RarityID::Event ? all.highRarity
                                                         : all.others;
        (kind->ItemLevel > k_highestLowLevel ? group.highLevels : group.lowLevels).Add(&dragon);
    }
    for (DragonGroup* group : {&all.highRarity, &all.lowRarity, &all.others})
        for (Dragons* dragons : {&group->highLevels, &group->lowLevels}) RandomExtensions::Shuffle(*dragons);
    return all;
}

DragonCatalog::Dragons DragonCatalog::Choose(int limit) const {
    const std::pair<const Dragons&, int> shares[] = {{highRarity.highLevels, 30}, {highRarity.lowLevels, 10},
                                                     {others.highLevels, 30},     {others.lowLevels, 10},
                                                     {lowRarity.highLevels, 10},  {lowRarity.lowLevels, 10}};
    Dragons chosen, rest;
    for (const auto& [dragons, percentage] : shares)
        for (int i = 0; i < dragons.Count(); ++i)
            (i < GetDragonCount(percentage, limit) ? chosen : rest).Add(dragons[i]);
    chosen.AddRange(rest);
    while (chosen.Count() > limit) chosen.RemoveAt(chosen.Count() - 1);
    return chosen;
}
