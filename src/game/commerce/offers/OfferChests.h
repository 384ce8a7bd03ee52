#pragma once
#include <string>

/// Chests on the board that belong to an offer: what they hold depends on whether it was bought, or has
/// ended.
struct OfferChests {
    static void Register();
    /// The offer is paid for: its chests open when they are tapped.
    static void Bought(const std::string& bundleId);
    /// Remembers that the offer ran out, as soon as its timer says so.
    static void ListenForItsEnd(const std::string& bundleId);
};
