#pragma once
#include <string>

#include "engine/core/Fields.h"

/// A thing among those that an offer or an event gives.
struct ZoEventRewardItem {
    std::string PrefabName;
    int Amount = 1;

    static void Describe(Fields<ZoEventRewardItem>& fields) {
        using T = ZoEventRewardItem;
        fields.Add("PrefabName", &T::PrefabName).Add("Amount", &T::Amount);
    }
};
