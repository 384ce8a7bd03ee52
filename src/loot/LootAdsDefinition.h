#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"

/// A loot group. There are none yet.
struct LootAdsDefinition {
    static Ptr<LootAdsDefinition> Find(std::string_view) { return nullptr; }
    List<Map<std::string, int>> Prob() const { return {}; }
};
