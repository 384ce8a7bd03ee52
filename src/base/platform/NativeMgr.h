#pragma once
#include <string>

#include "engine/core/Task.h"

/// What the device itself does for the game: notes and questions that need no scene, and facts about the game
/// as it is installed.
struct INative {
    virtual ~INative() = default;
    virtual void Toast(std::string msg) = 0;
    virtual std::string GetAppVersion() = 0;  // "1.0.0_1": its name and its build
    /// Begins the device's own count of who plays which build.
    virtual void InitUmeng(const std::string& channelVersion) = 0;
    /// True for the button `ok`.
    virtual Task<bool> ShowDialog(std::string title, std::string content, std::string ok,
                                  std::string cancel) = 0;
    /// Whether the store asks for stars itself, over the game.
    virtual bool SupportsInsideAppReview() = 0;
    virtual void RequestReview() = 0;
    /// A build that goes to testers before it goes to players.
    virtual bool IsTFVersion() = 0;

    // ---- For developers ----
    virtual void PrintMemoryUsage() = 0;
    /// Ends the game as a fault in the device's own code would.
    virtual void NativeOSCrash() = 0;
};

struct NativeMgr {
    static INative& Ins();
    static void Toast(std::string msg) { Ins().Toast(std::move(msg)); }
    static std::string GetAppVersion() { return Ins().GetAppVersion(); }
};
