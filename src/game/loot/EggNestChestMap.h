#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Bindings.h"
#include "engine/core/Ptr.h"

class MatchObjectDefinition;

/// The nest, chest and vault that belong to an egg: a row of the table with that name.
struct EggNestChestSet {
    ObjectName EggPrefabName, NestPrefabName, EggChestPrefabName, NestVaultPrefabName;
    static void Describe(Fields<EggNestChestSet>& fields);
};

struct EggNestChestMap {
    static void Load();
    // None if the egg has none.
    static Ptr<MatchObjectDefinition> TryGetChestDefinition(const std::string& egg);
    static Ptr<MatchObjectDefinition> TryGetVaultDefinition(const std::string& egg);
};

/// Sometimes makes a goal bring a purple star instead of a normal one.
struct PurpleStarManager {
    static float Chance(int variant, int energyCost);
    static bool CanCreatePurpleStar();
};
