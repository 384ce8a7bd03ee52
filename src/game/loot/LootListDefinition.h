#pragma once
#include <memory>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "foundation/UberDictionary.h"

struct ItemAmountPair {
    std::string ItemID;
    int Count = 1;
};

/// Loot that is always given in full.
struct LootListDefinition {
    List<ItemAmountPair> Items;

    struct Statics {
        UberDictionary<std::string, std::shared_ptr<LootListDefinition>> Definitions{"Definitions",
                                                                                     "LootListDefinition.cs"};
        bool isloaded = false;
    };
    static Statics& S() { return Static<Statics>(); }
    static void LoadPredefinedBundles();
    static void Register();
    static Ptr<LootListDefinition> Find(const std::string& id) {
        const auto* list = S().Definitions.TryGetValue(id);
        return list ? list->get() : nullptr;
    }
};
