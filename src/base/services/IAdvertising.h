#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Shared.h"

class AdRewardHelper;
struct AdEventData;
struct IAnalyticsService;
enum class AdEvent : int;
enum class BannerPosition : int;

/// A network that shows adverts. Features ask `ReRir` for a video instead. Functions that a service doesn't
/// override do nothing and return false; new services derive from `AbstractAdvertising`.
struct IAdvertising {
    using Listener = Callback<void(AdEvent event, const AdEventData& data)>;

    virtual ~IAdvertising() = default;
    /// Called once, before the service wakes.
    virtual void RegisterProvider(IAnalyticsService&) {}
    virtual void SetUserId(const std::string&) {}

    // ---- Videos with a reward, by their place ("REWARDED_VID") ----
    virtual void EnableRewardedVideo() {}
    virtual void PrepareRewardedVideo(const std::string&) {}
    virtual bool IsRewardedVideoLoaded(const std::string&) const { return false; }
    virtual bool IsRewardedVideoLoading(const std::string&) const { return false; }
    virtual bool CanShowRewardedVideo(const std::string&) const { return false; }
    /// The helper is told how the show with this number ended.
    virtual void ShowRewardedVideo(const std::string& adUnitId, bool reloadAfterDismiss, int unitID) = 0;
    virtual bool IsRewardedVideoPlaying() const { return false; }
    virtual void SetRewardHelper(Shared<AdRewardHelper> rewardHelper) = 0;

    // ---- Adverts without a reward ----
    virtual void PrepareInterstitial(const std::string&) {}
    virtual bool IsInterstitialLoaded(const std::string&) const { return false; }
    virtual bool IsInterstitialLoading(const std::string&) const { return false; }
    virtual bool CanShowInterstitial(const std::string&) const { return false; }
    virtual void ShowInterstitial(const std::string&, bool /*reloadAfterDismiss*/) {}
    virtual void ShowInsertAds(int /*scene*/) {}
    virtual bool IsBannerShown() const { return false; }
    virtual void ShowBanner() {}
    virtual void HideBanner() {}
    virtual void SetBannerPosition(BannerPosition) {}

    // ---- Listeners, called on the main thread ----
    virtual void AddListener(AdEvent eventType, Listener callBack, bool singleFire) = 0;
    virtual void RemoveListener(AdEvent eventType, const Listener& callBack) = 0;
    virtual void ResetListeners() = 0;
};
