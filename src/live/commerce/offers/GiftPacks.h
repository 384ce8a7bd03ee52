#pragma once
#include <memory>
#include <string>

#include "commerce/offers/ServerTimedBundleMgr.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Ptr.h"
#include "engine/core/Shared.h"

struct SaveData_Shop;

/// A pack offered by a gift on the camp's board: a row of the table "_Data_Gift". It is a store product with
/// its own id and another product's price.
struct GiftPackDefinition : ServerBundleDefinition {
    static void Register();
    /// Call it once per process, after the products that the rows refer to are loaded.
    static void LoadPredefinedBundles();
    static Ptr<const GiftPackDefinition> Find(const std::string& id);
};

/// The offer of one gift on the board.
class GiftItem : public Object {
public:
    int64_t uid = 0;  // the object's `giftItemId`
    std::string GiftId;
    bool hasPurchased = false;
    Event<> Success;  // when it is bought
};

/// Tracks which gifts are offered, and which packs were paid for but not yet delivered.
struct GiftPackMgr {
    static Shared<GiftItem> GetNextGiftItem(const std::string& giftId);
    /// None for an unknown id.
    static Shared<GiftItem> GetGiftInfo(int64_t uid);
    static void BuyGiftPack(const GiftItem& item);

    /// Delivers a paid pack now, or stores it with the player's record until they come to the camp. Either
    /// way, the payment is complete.
    static void OnPurchaseComplete(const std::string& giftId);
    /// Delivers waiting packs once the camp has loaded.
    static Task<> DeliverGifts();
    /// Removes the offers of gifts that no longer exist.
    static void OnHomeLoadComplete();

    static void SavePart(SaveData_Shop& saved);
    static void LoadPart(const SaveData_Shop& saved);
};
