#pragma once
#include "ads/AdUnitInfo.h"
#include "engine/core/Map.h"

ENUM(AdEvent, INITIALIZED, INTERSTITIAL_LOADED, INTERSTITIAL_SHOWN, INTERSTITIAL_DISMISSED,
     INTERSTITIAL_FAILED, INTERSTITIAL_EXPIRED, INTERSTITIAL_CLICKED, BANNER_SHOWN, BANNER_DISMISSED,
     BANNER_FAILED, BANNER_CLICKED, BANNER_VISIBILITY_CHANGED, REWARDED_LOADED, REWARDED_SHOWN,
     REWARDED_DISMISSED, REWARDED_FAILED, REWARDED_FAILED_TO_PLAY, REWARDED_REWARD_RECEIVED, REWARDED_EXPIRED,
     REWARDED_CLICKED)
ENUM(BannerPosition, TopLeft, TopCenter, TopRight, Centered, BottomLeft, BottomCenter, BottomRight)

/// The data of an event. The type of event says whether it is one of the records below.
struct AdEventData {
    AdUnitInfo adUnitInfo;
    std::string networkName;
    Map<std::string, std::string> networkData;
    int ID = 0;  // of the show; 0 for none
};
struct AdErrorEventData : AdEventData {
    std::string errorString;
};
struct AdBannerShownEventData : AdEventData {
    float width = 0, height = 0;
};
struct AdEventVisibilityData : AdEventData {
    bool visibility = false;
};
struct RewardReceivedEventData : AdEventData {
    std::string currencyType;
    float amount = 0;
};
