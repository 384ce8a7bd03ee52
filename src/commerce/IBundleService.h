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

/// The offers of several items for one price.
struct IBundleService {
    struct BundleData {
        std::string ID;
        std::vector<BundleItem> BundleItems;
    };

    virtual ~IBundleService() = default;
    /// Reads them again, once all services are there.
    virtual void RefreshBundleData() = 0;
    virtual Ptr<const BundleData> GetBundle(const std::string& id) const = 0;
    /// From now on the offer ends by its timer, which bears its id.
    virtual void StartBundleTimer(const std::string& id, bool listen) = 0;
};
