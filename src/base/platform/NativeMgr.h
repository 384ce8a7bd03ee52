#pragma once
#include <string>

#include "engine/core/Task.h"

/// What the device itself does for the game: notes and questions that need no scene, and facts
/// about the installed game.
struct INative {
    virtual ~INative() = default;
    virtual void Toast(std::string msg) = 0;
    virtual std::string GetAppVersion() = 0;  // "1.0.0_1": its name and its build
    /// Starts the device's own statistics of which builds are played.
    virtual void InitUmeng(const std::string& channelVersion) = 0;
    /// True for the button `ok`.
    virtual Task<bool> ShowDialog(std::string title, std::string content, std::string ok,
                                  std::string cancel) = 0;
    /// Whether the store itself can ask for a rating, over the game.
    virtual bool SupportsInsideAppReview() = 0;
    virtual void RequestReview() = 0;
    /// Whether this build goes to testers before players.
    virtual bool IsTFVersion() = 0;

    // ---- For developers ----
    virtual void PrintMemoryUsage() = 0;
    /// Ends the game like a fault in the device's own code.
    virtual void NativeOSCrash() = 0;
};

struct NativeMgr {
    static INative& Ins();
    static void Toast(std::string msg) { Ins().Toast(std::move(msg)); }
    static std::string GetAppVersion() { return Ins().GetAppVersion(); }
};
