#pragma once
#include <string>
#include <vector>

#include "commerce/BillingData.h"
#include "commerce/IBundleService.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"

class PremiumCurrencyPackDefinition;
enum class CreateReason : int;

/// Hands out what was bought.
struct ProductDeliverManager {
    /// What was paid for, once for each receipt. True when it is on disk: then the payment can be closed.
    static Task<bool> DeliverProduct(BillingData data, Ptr<PremiumCurrencyPackDefinition> pack);
    /// One of the camp's lands, 1 to 7: its fog lifts, when the camp is open.
    static void GivePremiumLand(int land);

    /// The board, if any, stays for a while: things can come there.
    static bool IsSettled();

    // ---- Things (DeliverItems.cpp) ----
    // They come onto the board when their place is open, else they wait there.
    /// For the camp.
    static void DropBonusItemsFromPack(const std::vector<BundleItem>& items, CreateReason reason);
    /// One thing of an event's shop. Several come in one bubble.
    static void DoDeliverItem(const std::string& name, int count, const std::string& eventId);
};
