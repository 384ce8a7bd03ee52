#pragma once
#include <memory>
#include <string>

#include "commerce/offers/ServerTimedBundleMgr.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Ptr.h"
#include "engine/core/Shared.h"

struct SaveData_Shop;

/// A pack that a gift on the camp's board offers: a row of the table "_Data_Gift". It is a product of the
/// store with its own id and another one's price.
struct GiftPackDefinition : ServerBundleDefinition {
    static void Register();
    /// Once a process. The products that the rows name must be there.
    static void LoadPredefinedBundles();
    static Ptr<const GiftPackDefinition> Find(const std::string& id);
};

/// The offer of one gift on the board.
class GiftItem : public Object {
public:
    int64_t uid = 0;  // the object's `giftItemId`
    std::string GiftId;
    bool hasPurchased = false;
    Event<> Success;  // it was bought
};

/// Which gifts are offered, and which packs were paid for and not handed out yet.
struct GiftPackMgr {
    static Shared<GiftItem> GetNextGiftItem(const std::string& giftId);
    /// None for an unknown one.
    static Shared<GiftItem> GetGiftInfo(int64_t uid);
    static void BuyGiftPack(const GiftItem& item);

    /// A pack was paid for: it is handed out now, or waits, saved with the player's record, until he comes to
    /// the camp. The payment is done with either way.
    static void OnPurchaseComplete(const std::string& giftId);
    /// Hands out what waits, once the camp stands.
    static Task<> DeliverGifts();
    /// Forgets the offers of gifts that are gone.
    static void OnHomeLoadComplete();

    static void SavePart(SaveData_Shop& saved);
    static void LoadPart(const SaveData_Shop& saved);
};
