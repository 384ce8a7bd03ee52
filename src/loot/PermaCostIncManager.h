#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Static.h"

/// Some things get dearer for good with each one that is bought, and with them all that have the same tag.
struct PermaCostIncManager {
    struct Statics {
        Map<std::string, int> PermaIncrements;  // by tag
    };
    static Statics& S() { return Static<Statics>(); }

    static int GetIncrementValue(std::string_view tag) { return S().PermaIncrements.Get(tag); }
    static void ItemPurchasedWithIncrementTag(const std::string& tag, int incrementAmount) {
        S().PermaIncrements.GetOrAdd(tag) += incrementAmount;
    }
};
