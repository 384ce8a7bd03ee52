#pragma once
#include <string>

#include "engine/core/Map.h"

/// Tells the analytics which adverts were requested from a network.
/// Given; nothing in the game uses it.
struct AdUtility {
    using Values = Map<std::string, std::string>;
    /// Sent with each request from now on.
    static void SetExtraAnalyticParameters(Values parameters);
    static void TrackAdEvent(const std::string& type, const std::string& adUnitID,
                             const std::string& networkType = {}, const Values& networkData = {});
};
