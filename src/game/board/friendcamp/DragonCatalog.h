#pragma once
#include "engine/core/List.h"

struct SaveData_DrawnObject;
struct SaveData_OwnedMonsters;

/// The dragons that are at home in a camp, by how rare and how old they are; in each group in any order.
struct DragonCatalog {
    using Dragons = List<const SaveData_DrawnObject*>;
    struct DragonGroup {
        Dragons lowLevels, highLevels;
    };
    DragonGroup highRarity, lowRarity, others;

    static DragonCatalog CreateCatalog(const SaveData_OwnedMonsters& monsters);
    /// So many of a hundred, rounded up.
    static int GetDragonCount(int percentage, int limit) { return (percentage * limit + 99) / 100; }
    /// At most so many, the rare and old ones first, but some of each group.
    Dragons Choose(int limit) const;
};
