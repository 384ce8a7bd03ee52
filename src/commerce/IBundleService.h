#pragma once
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"

ENUM(BundleItemType, IN_GAME_ITEM, COIN, STONE, GEM, MONSTER)
struct BundleItem {
    std::string BundleItemID;  // an object
    BundleItemType Type{};
    int Amount = 0;  // of a currency; an object that is there twice stands here twice
};

ENUM(BundlePurchaseType, FREE, GEM, IAP)

/// The offers of several items for one price. Their ids are written small.
struct IBundleService {
    struct BundleData {
        std::string ID;
        std::vector<BundleItem> BundleItems;
        BundlePurchaseType PurchaseType{};
        int GemCost = 0;
        int ExpireSeconds = 0;     // how long it can be had; 0 for what is no offer of its own
        std::string InGameItemID;  // the chest that falls onto the camp ...
        int StarsToSpawn = 0;      // ... when that has exactly so many stars
    };

    virtual ~IBundleService() = default;
    /// None for an unknown id. Large letters count as small ones.
    virtual Ptr<const BundleData> GetBundle(const std::string& id) const = 0;
    /// From now on the offer ends by its timer, which bears its id. One that runs goes on.
    virtual void StartBundleTimer(const std::string& id, bool listen) = 0;
    virtual void StopBundleTimer(const std::string& id) = 0;
};
