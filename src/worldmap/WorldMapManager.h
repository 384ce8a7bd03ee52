#pragma once
#include <string>

#include "engine/core/Task.h"

/// The world map, and the levels on it.
struct WorldMapManager {
    /// Reads the levels that a world shows, ahead of its scene. Fails when its list can't be read.
    static Task<> TryLoadLevels(std::string worldName);
};
