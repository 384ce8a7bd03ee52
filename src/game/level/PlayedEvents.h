#pragma once
#include <string>
#include <vector>

#include "engine/core/Task.h"

struct SaveData_Event;

/// What live events have left in the player's saves. It is the part of `ZoEventManager` that the game needs.
struct PlayedEvents {
    /// What the player knows of each event, as it would be saved now.
    static const std::vector<SaveData_Event>& SavedEvents();
    /// Whether it was the last event in that level.
    static bool IsUserPlayedTheEvent(const std::string& levelId, const std::string& eventId);
    /// Deletes the boards of past events. True once that is on disk.
    static Task<bool> RemoveUnusedEventMapData();
};
