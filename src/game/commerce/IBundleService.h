#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Enum.h"

ENUM(BundleItemType, IN_GAME_ITEM, COIN, STONE, GEM, MONSTER)
struct BundleItem {
    std::string BundleItemID;  // an object
    BundleItemType Type{};
    int Amount = 0;  // of a currency; an object that is there twice stands here twice
};

ENUM(BundleType, STARTER_BUNDLE, ENABLE_BY_RULE)
ENUM(BundlePurchaseType, FREE, GEM, IAP)
ENUM(BundleStatus, DEACTIVE, ACTIVE, PURCHASED, EXPIRED)
ENUM(BundleEnableAction, STATIC_ON_MAP, FALL_FROM_SKY)
ENUM(BundleEnableRuleType, CAMP_STARS, MANUALLY_TRIGGERED)

/// What begins an offer, and how it comes.
struct BundleEnableConfig {
    BundleEnableAction EnableAction = BundleEnableAction::STATIC_ON_MAP;
    BundleEnableRuleType EnableRuleType = BundleEnableRuleType::MANUALLY_TRIGGERED;
    std::string StatKey;  // of the game's statistics: the offer begins when that is exactly ...
    int StatValue = 0;    // ... so much
};

/// The offers of several items for one price. Their ids are written small.
struct IBundleService {
    struct BundleData {
        std::string ID;
        std::vector<BundleItem> BundleItems;
        BundlePurchaseType PurchaseType{};
        int GemCost = 0;
        int ExpireSeconds = 0;     // how long it can be had; 0 for what is no offer of its own
        std::string InGameItemID;  // the object that stands for it on the board
        BundleType Type{};
        BundleEnableConfig EnableConfig;
    };
    using Bundle = std::shared_ptr<const BundleData>;  // it may be replaced while somebody looks at it

    virtual ~IBundleService() = default;
    /// Takes the place of the one with its id. Ignored without an id.
    virtual void AddBundle(BundleData bundle) = 0;
    /// None for an unknown id. Large letters count as small ones.
    virtual Bundle GetBundle(const std::string& id) const = 0;
    /// As it was when the bundle was added. What is unknown has expired.
    virtual BundleStatus GetBundleStatus(const std::string& id) const = 0;
    /// Back to the game's own bundles, with the status that is stored for each.
    virtual void RefreshBundleData() = 0;
    /// From now on the offer ends by its timer, which bears its id. One that runs goes on.
    virtual void StartBundleTimer(const std::string& id, bool listen) = 0;
    virtual void StopBundleTimer(const std::string& id) = 0;
};
