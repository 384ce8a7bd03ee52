#pragma once
#include <string>

#include "engine/core/Enum.h"

ENUM(AdDeviceType, MOBILE, TABLET)
ENUM(AdType, UNKOWN, BANNER, INTERSTITIAL, REWARDED_VIDEO)

/// A place for adverts, as an advertising network knows it.
struct AdUnitInfo {
    AdDeviceType deviceType{};
    std::string infoId;    // its purpose: "REWARDED_VID"
    std::string adUnitId;  // the network's own id
    AdType adType{};
};
