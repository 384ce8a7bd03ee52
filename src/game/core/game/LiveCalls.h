#pragma once
#include <optional>
#include <string>

#include "core/services/ServiceLocator.h"
#include "engine/core/Callback.h"

/// Calls from the game into the floor above it. That floor answers in `src/live/LiveCalls.cpp`.
struct LiveCalls {
    /// Makes the service for offers, which boots with the others.
    ServiceLocator::Entry (*MakeBundleService)();
    /// The camp is on the screen, where offers have tabs.
    void (*BeginOfferTabs)();

    /// Whether the live event that the player last played in that level is still running. None while the
    /// calendar is on its way.
    std::optional<bool> (*IsEventStillRunning)(const std::string& levelId);

    /// Opens the shop for gems.
    void (*ShowPremiumMenu)(bool fromShop, bool fromOffer);
    /// Requests purchases that were paid for but never arrived. The callback is told whether the store has
    /// answered.
    void (*RestorePurchases)(Callback<void(bool)> completion);
    /// Seconds until the magic pool can be refilled in the store again.
    double (*SecondsToPoolRefill)();
    // What the store sells for the pool. These ask first, and lead back to its popup.
    void (*BuyPoolRefill)();
    void (*BuyPoolUpgrade)();  // a deeper one

    // Lands of the camp that are sold for money, from 1.
    /// For a tap on the fog over one. Until its goal is complete, the player can only look at the offer.
    void (*OfferLand)(int land, bool isGoalComplete);
    /// Tells analytics that the camp is now strong enough for one.
    void (*ReportLandGoal)(int land);

    static LiveCalls& Get() {
        static LiveCalls calls{};
        return calls;
    }
};
