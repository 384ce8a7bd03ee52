#pragma once
#include "engine/core/Static.h"

/// What the developer console can switch for the game at large; all off for players.
struct ConsoleCommands {
    bool TEST_SimulateAndroidBackButtonPress = false;  // until somebody has acted on it
    bool TEST_CHALLENGES_MODE_ENABLED = false;         // locations always offer their challenge
    bool TEST_ALWAYS_PROGRESSION_DUPE = false;         // duplicate offers come without being asked for

    static ConsoleCommands& S() { return Static<ConsoleCommands>(); }
};
