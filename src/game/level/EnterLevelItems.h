#pragma once
#include <cstdint>

/// Things in the camp through which the player entered levels, and won them.
struct EnterLevelItems {
    /// Runs once per device, when the camp's save is loaded: the list may contain things that are gone.
    static void CheckEventLevelPanelBug();
    /// The player won a level after entering it through this thing.
    static void AddWonDoor(uint64_t guid);
    /// Marks them in the camp's save before it is played, and brings home their rewards.
    static void RewardWonDoors();
};
