#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Json.h"

/// The device's SDK for accounts, payments and ads, as the game's bridge reaches it: methods by name, whose
/// results come at once, and listeners, which hear of the outcome in a later frame. This one plays the part
/// on a desktop: it signs in who plays on this device, limits nobody's time, and its store gives everything
/// away.
struct NativeSdk {
    /// Hears the name of a callback ("onSuccess") and its texts; records arrive as JSON.
    using Listener = Callback<void(const std::string& callback, const std::vector<std::string>& texts)>;

    /// Throws for a method that the SDK hasn't.
    static Json Call(std::string_view method, const std::vector<Json>& arguments = {});
    /// One listener of each kind, named by the method that sets it ("SetSignIn"); the last one counts.
    static void SetListener(std::string_view kind, Listener listener);

    /// What the SDK has to say; its listener hears it in a later frame. May be called on any thread.
    static void Report(std::string kind, std::string callback, std::vector<std::string> texts = {});

    /// Under which preference the store keeps what was paid for until it is delivered, and what it keeps
    /// there for this device's other players.
    static constexpr const char* k_payments = "SdkOwnedPurchases";
    static std::string PaymentsOfOthers();

    /// For scripts and tests, also as the console's command "sdk", which reports and calls, too:
    ///
    ///     sign-in     success, cancel, failure
    ///     ads         off, on, failure; ask: instead of a film, whether it was watched, which is how scripts
    ///                 begin; silent: its end is never told, unless a script reports it
    ///     store       off, on, cancel, failure; abroad: it sells nothing there; limit: not to this player;
    ///                 late, twice, lost: how the game hears of a payment
    ///     exit        off: the game asks itself; onExit, onCancel: what the device's own question brings
    ///     update      off, on: the device knows where to get a new version
    ///     play-time   unlimited, left, over; unnamed: not before the player has told who he is
    ///     channel     the name of the shop
    static void Switch(std::string_view name, std::string_view value);
};
