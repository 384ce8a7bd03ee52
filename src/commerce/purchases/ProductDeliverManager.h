#pragma once
#include <string>
#include <vector>

#include "commerce/BillingData.h"
#include "commerce/IBundleService.h"
#include "engine/core/Task.h"

class PremiumCurrencyPackDefinition;
enum class CreateReason : int;

/// Hands out what was bought.
struct ProductDeliverManager {
    /// What was paid for, once for each receipt. True when it is on disk: then the payment can be closed.
    static Task<bool> DeliverProduct(BillingData data, Ptr<PremiumCurrencyPackDefinition> pack);
    /// One of the camp's lands, 1 to 7: its fog lifts, when the camp is open.
    static void GivePremiumLand(int land);

    // ---- Things (DeliverItems.cpp) ----
    enum class Place { Home, Event };
    /// Puts things onto the board, if the camp or the event's level is open; else they wait there. With
    /// `inOrb`, several come in one bubble.
    static void DropBonusItemsFromPack(const std::vector<BundleItem>& items, CreateReason reason, Place place,
                                       bool inOrb = false);
    /// One thing of the event shop, several times.
    static void DoDeliverItem(const std::string& name, int count, Place place);
};
