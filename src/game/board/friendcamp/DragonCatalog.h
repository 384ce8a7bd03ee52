#pragma once
#include "engine/core/List.h"

struct SaveData_DrawnObject;
struct SaveData_OwnedMonsters;

/// The dragons that are at home in a camp, grouped by rarity and age; unordered within a group.
struct DragonCatalog {
    using Dragons = List<const SaveData_DrawnObject*>;
    struct DragonGroup {
        Dragons lowLevels, highLevels;
    };
    DragonGroup highRarity, lowRarity, others;

    static DragonCatalog CreateCatalog(const SaveData_OwnedMonsters& monsters);
    /// That percentage of the limit, rounded up.
    static int GetDragonCount(int percentage, int limit) { return (percentage * limit + 99) / 100; }
    /// At most `limit` dragons, rare and old ones first, but some from each group.
    Dragons Choose(int limit) const;
};
