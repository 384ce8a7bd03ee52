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

    enum class Place {
        Home,   // onto the camp's board, or he finds it there when he comes
        Event,  // the same with the event's level
    };
    /// Puts things onto the board that is played, if it is that place; else they wait there. With `inOrb`,
    /// several come in one bubble.
    static void DropBonusItemsFromPack(const std::vector<BundleItem>& items, CreateReason reason, Place place,
                                       bool inOrb = false);
    /// One thing of the event shop, several times.
    static void DoDeliverItem(const std::string& name, int count, Place place);
};
