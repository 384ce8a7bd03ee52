#pragma once
#include <string>
#include <vector>

#include "commerce/BillingData.h"
#include "commerce/IBundleService.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"

class PremiumCurrencyPackDefinition;
enum class CreateReason : int;

/// Delivers what was bought.
struct ProductDeliverManager {
    /// Delivers paid goods once per receipt. True once that is on disk, so that the payment can be closed.
    static Task<bool> DeliverProduct(BillingData data, Ptr<PremiumCurrencyPackDefinition> pack);
    /// One of the camp's lands, 1 to 7: lifts its fog if the camp is open.
    static void GivePremiumLand(int land);

    // ---- Things (DeliverItems.cpp) ----
    // They go to the board if their place is open, or else wait for it.
    /// For the camp.
    static void DropBonusItemsFromPack(const std::vector<BundleItem>& items, CreateReason reason);
    /// One thing from an event's shop. Several come in one bubble.
    static void DoDeliverItem(const std::string& name, int count, const std::string& eventId);
};
