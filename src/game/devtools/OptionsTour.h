#pragma once
#include <string>

/// Uses every option in the developer panel once, without knowing what it does, except those that
/// end play. Each starts in the scene in which the tour began. It stops at an option after which
/// the game can't be played.
struct OptionsTour {
    static void Start();
    /// "idle", "done", or the option being tried, with what went wrong.
    static std::string State();
};
