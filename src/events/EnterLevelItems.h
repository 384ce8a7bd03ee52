#pragma once
#include <cstdint>
#include <vector>

/// The things that the player takes along into an event's level.
struct EnterLevelItems {
    /// Once on each device, when the camp's save is there: the list may name things that are gone.
    static void CheckEventLevelPanelBug();
    /// The doors of the camp whose levels were won since it was left. The camp's next save has them.
    static std::vector<uint64_t> TakeWonDoors();
};
