#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "events/live/ZoLiveEventResponse.h"

enum class CreateReason : int;

/// Something sold for a limited time: several things for the price of a store product.
struct ServerBundleDefinition {
    std::string Id;
    std::string IapId;  // the product's "Cindle ID"
    std::string DiscountOff = "45";
    std::vector<ZoEventRewardItem> RewardItems;
    int64_t StartTime = 0, EndTime = 0;  // Unix seconds, by the server's clock
    std::string PngUrl, SpriteName;      // its picture: from the web, or one of the game's
    std::string PrefabName;              // the object that represents it in the store

    bool IsStart() const;
    bool IsEnded() const;
    double SecondsLeft() const;
    /// Lists each thing as often as it is given.
    List<std::string> Rewards() const;
    static void Describe(Fields<ServerBundleDefinition>& fields);
};

/// The bundles that the server announces.
struct ServerTimedBundleMgr {
    using Bundle = std::shared_ptr<const ServerBundleDefinition>;
    // Prefixes of notes about a bundle; its id follows.
    static constexpr const char *k_bought = "serverTimedBundle_", *k_presented = "did_present_";

    /// Asks the server for them.
    static Task<> RequestData();
    /// Those available now or later.
    static const List<Bundle>& Bundles();
    /// Whether all known bundles have ended, so that the server may have new ones.
    static bool AreOver();
    static Event<>& OnChange();

    /// Delivers a paid bundle, once the server has said what is in it. False if that failed, so
    /// that it is still owed.
    static Task<bool> PurchaseAsync(std::string iapId);
    /// Puts them into one bubble that flies to the middle of the screen. Throws if nothing can go in.
    static void DropRewardsInsideOrb(const List<std::string>& prefabNames, CreateReason reason);

    // For developers.
    /// Delivers an available one without payment.
    static void OnPurchase(const std::string& iapId);
    /// Pretends that the server has announced another one, for a day.
    static void AddTestBundle();
    /// Makes the server's bundles available again, and lets them open by themselves again.
    static Task<> RemoveAllSavedData();
};
