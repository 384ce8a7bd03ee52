#pragma once
#include <string>
#include <vector>

#include "engine/core/Task.h"

struct SaveData_Event;

/// What the game itself needs to know of live events. The rest is in `ZoEventManager`, on the floor above.
struct PlayedEvents {
    /// Whether the camp is strong enough. Until then, its player sees nothing of live events.
    static bool CanSeeEventPopup();
    /// What the player knows of each event, as it would be saved now.
    static const std::vector<SaveData_Event>& SavedEvents();
    /// Whether it was the last event in that level.
    static bool IsUserPlayedTheEvent(const std::string& levelId, const std::string& eventId);
    /// Deletes the boards of past events. True once that is on disk.
    static Task<bool> RemoveUnusedEventMapData();
};
