#pragma once
#include <string>

/// Chests on the board that belong to an offer: their contents depend on whether it was bought or has ended.
struct OfferChests {
    static void Register();
    /// Call it when the offer is paid for: its chests now open when tapped.
    static void Bought(const std::string& bundleId);
    /// Records that the offer has ended, as soon as its timer does.
    static void ListenForItsEnd(const std::string& bundleId);
};
