#pragma once
#include <string>

#include "engine/core/Map.h"

/// Tells what happens in the game to those who want to know how it is played.
struct IAnalyticsService {
    using Values = Map<std::string, std::string>;
    virtual ~IAnalyticsService() = default;
    virtual void TrackEvent(const std::string& event, const Values& values) = 0;
    /// Forgets what was collected of the player.
    virtual void DestroyAnalyticsData() = 0;
};
