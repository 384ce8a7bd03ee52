#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Task.h"

/// The world map, and the levels on it.
struct WorldMapManager {
    /// Reads the levels that a world shows, ahead of its scene. Fails when its list can't be read.
    static Task<> TryLoadLevels(std::string worldName);
    /// The one road into a level, which costs chalices. Without enough of them the player may buy some, and
    /// stays. `originItemID` is the guid of the camp's object through which he goes, 0 from elsewhere.
    static bool TryEnterLevelAndChargeProperEnergyCost(const std::string& levelID, uint64_t originItemID = 0,
                                                       int additiveCost = 0);
};
