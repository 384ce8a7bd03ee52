#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Enum.h"

ENUM(BundleItemType, IN_GAME_ITEM, COIN, STONE, GEM, MONSTER)
struct BundleItem {
    std::string BundleItemID;  // an object
    BundleItemType Type{};
    int Amount = 0;  // of a currency, or of an object in a product; bundles repeat the object instead
};

ENUM(BundleType, STARTER_BUNDLE, ENABLE_BY_RULE)
ENUM(BundlePurchaseType, FREE, GEM, IAP)
ENUM(BundleStatus, DEACTIVE, ACTIVE, PURCHASED, EXPIRED)
ENUM(BundleEnableAction, STATIC_ON_MAP, FALL_FROM_SKY)
ENUM(BundleEnableRuleType, CAMP_STARS, MANUALLY_TRIGGERED)

/// What triggers an offer, and how it appears.
struct BundleEnableConfig {
    BundleEnableAction EnableAction = BundleEnableAction::STATIC_ON_MAP;
    BundleEnableRuleType EnableRuleType = BundleEnableRuleType::MANUALLY_TRIGGERED;
    std::string StatKey;  // the offer begins when this statistic of the game is exactly ...
    int StatValue = 0;    // ... this value
};

/// Offers of several items for one price. Their ids are lower case.
struct IBundleService {
    struct BundleData {
        std::string ID;
        std::vector<BundleItem> BundleItems;
        BundlePurchaseType PurchaseType{};
        int GemCost = 0;
        int ExpireSeconds = 0;     // for how long it is offered; 0 if it isn't an offer by itself
        std::string InGameItemID;  // the object that represents it on the board
        BundleType Type{};
        BundleEnableConfig EnableConfig;
    };
    using Bundle = std::shared_ptr<const BundleData>;  // it may be replaced while still in use

    virtual ~IBundleService() = default;
    /// Replaces the one with the same id. Ignored without an id.
    virtual void AddBundle(BundleData bundle) = 0;
    /// None for an unknown id. Ignores case.
    virtual Bundle GetBundle(const std::string& id) const = 0;
    /// As it was when the bundle was added. Unknown bundles count as expired.
    virtual BundleStatus GetBundleStatus(const std::string& id) const = 0;
    /// Resets to the game's own bundles, with their stored status.
    virtual void RefreshBundleData() = 0;
    /// From now on a timer with the bundle's id ends the offer. A running one continues.
    virtual void StartBundleTimer(const std::string& id, bool listen) = 0;
    virtual void StopBundleTimer(const std::string& id) = 0;
};
