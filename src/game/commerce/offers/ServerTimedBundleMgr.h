#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "events/live/ZoLiveEventResponse.h"

enum class CreateReason : int;

/// What is sold for a while: several things for the price of a product of the store.
struct ServerBundleDefinition {
    std::string Id;
    std::string IapId;  // the product's "Cindle ID"
    std::string DiscountOff = "45";
    std::vector<ZoEventRewardItem> RewardItems;
    int64_t StartTime = 0, EndTime = 0;  // Unix seconds, by the server's clock
    std::string PngUrl, SpriteName;      // its picture: from the web, else one of the game's
    std::string PrefabName;              // the object that stands for it in the store

    bool IsStart() const;
    bool IsEnded() const;
    double SecondsLeft() const;
    /// Each thing as often as it is given.
    List<std::string> Rewards() const;
    static void Describe(Fields<ServerBundleDefinition>& fields);
};

/// The bundles that the server announces.
struct ServerTimedBundleMgr {
    using Bundle = std::shared_ptr<const ServerBundleDefinition>;
    // What is noted of a bundle, before its id.
    static constexpr const char *k_bought = "serverTimedBundle_", *k_presented = "did_present_";

    /// Asks the server for them.
    static Task<> RequestData();
    /// Those that can be had now or later.
    static const List<Bundle>& Bundles();
    /// All that the server told of has ended: it may know the next ones by now.
    static bool AreOver();
    static Event<>& OnChange();

    /// Hands out a bundle that was paid for, as soon as the server has said what is in it. False when that
    /// failed; then it is still owed.
    static Task<bool> PurchaseAsync(std::string iapId);
    /// In one bubble that flies into the middle of the screen. Throws when there is nothing to put into it.
    static void DropRewardsInsideOrb(const List<std::string>& prefabNames, CreateReason reason);

    // For developers.
    /// Hands out one that can be had now, unpaid.
    static void OnPurchase(const std::string& iapId);
    /// As if the server had announced one more, for a day.
    static void AddTestBundle();
    /// Those of the server can be bought again, and show themselves again.
    static Task<> RemoveAllSavedData();
};
