#pragma once
#include <string>

/// Uses every option of the developer's panel once, as somebody who doesn't know what it does, but for those
/// that end play. Each begins in the scene in which the tour began. It stops at one after which the game
/// can't be played on.
struct OptionsTour {
    static void Start();
    /// "idle", "done", or the option that is being tried, with what went wrong.
    static std::string State();
};
