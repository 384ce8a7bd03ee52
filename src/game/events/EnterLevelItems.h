#pragma once
#include <cstdint>

/// The things of the camp through which the player went into levels, and won.
struct EnterLevelItems {
    /// Once on each device, when the camp's save is there: the list may name things that are gone.
    static void CheckEventLevelPanelBug();
    /// The player won a level that he entered through this thing of the camp.
    static void AddWonDoor(uint64_t guid);
    /// Marks them in the camp's save before it is played, and brings home what they have for the winner.
    static void RewardWonDoors();
};
