#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Json.h"

/// The device's SDK for accounts, payments and ads, as the game's bridge uses it: methods by name, which
/// return at once, and listeners, which get the outcome later. This one simulates it on a desktop:
/// it signs in the device's player, limits nobody's play time, and everything in its store is free.
struct NativeSdk {
    /// Receives the name of a callback ("onSuccess") and its texts; records arrive as JSON.
    using Listener = Callback<void(const std::string& callback, const std::vector<std::string>& texts)>;

    /// Throws if the SDK doesn't have the method.
    static Json Call(std::string_view method, const std::vector<Json>& arguments = {});
    /// One listener of each kind, named after the method that sets it ("SetSignIn"); the last one counts.
    static void SetListener(std::string_view kind, Listener listener);

    /// Reports something from the SDK; the listener gets it later. Works on any thread.
    static void Report(std::string kind, std::string callback, std::vector<std::string> texts = {});

    /// The preference in which the store keeps paid products until delivery, including those of the
    /// device's other players.
    static constexpr const char* k_payments = "SdkOwnedPurchases";
    static std::string PaymentsOfOthers();

    /// For scripts and tests; also the console command "sdk", which can report and call, too:
    ///
    ///     sign-in     success, cancel, failure
    ///     ads         off, on, failure; ask: asks whether the film was watched, instead of showing it (the
    ///                 default for scripts); silent: never reports its end, unless a script does
    ///     store       off, on, cancel, failure; abroad: sells nothing in this country; limit: refuses this
    ///                 player; late, twice, lost: how the game is told of a payment
    ///     exit        off: the game asks itself; onExit, onCancel: the answer to the device's own question
    ///     update      off, on: whether the device knows where to get a new version
    ///     play-time   unlimited, left, over; unnamed: only after players have given their name
    ///     channel     the name of the shop
    static void Switch(std::string_view name, std::string_view value);
};
