#pragma once
#include "engine/core/Static.h"
#include "save/records/ShopRecords.h"

/// Each purchase raises the price of some things for good, and that of everything with the same tag.
struct PermaCostIncManager {
    static int GetIncrementValue(std::string_view tag) { return S().PermaIncrements.Get(tag); }
    static void ItemPurchasedWithIncrementTag(const std::string& tag, int incrementAmount) {
        S().PermaIncrements.GetOrAdd(tag) += incrementAmount;
    }

    static SaveData_PermaCostIncs& S() { return Static<SaveData_PermaCostIncs>(); }
};
