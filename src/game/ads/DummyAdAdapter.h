#pragma once
#include "ads/AbstractAdvertising.h"

/// Answers every call at once, with the events that a real network would send, so that nobody has to watch
/// anything. Given; nothing in the game uses it.
class DummyAdAdapter : public AbstractAdvertising {
public:
    void RegisterProvider(IAnalyticsService&) override;
    void SetUserId(const std::string& userId) override;

    void EnableRewardedVideo() override;
    void PrepareRewardedVideo(const std::string&) override;
    bool IsRewardedVideoLoaded(const std::string&) const override { return true; }
    bool CanShowRewardedVideo(const std::string&) const override { return true; }
    void ShowRewardedVideo(const std::string& adUnitId, bool reloadAfterDismiss, int unitID) override;

    void PrepareInterstitial(const std::string& adUnitId) override;
    bool IsInterstitialLoaded(const std::string&) const override { return true; }
    bool CanShowInterstitial(const std::string&) const override { return true; }
    void ShowInterstitial(const std::string& adUnitId, bool reloadAfterDismiss) override;
    bool IsBannerShown() const override { return true; }
    void ShowBanner() override;
    void HideBanner() override;
    void SetBannerPosition(BannerPosition bannerPosition) override;
};

/// The same for Android, until that has its own network.
class DummyAndroidAdAdapter : public DummyAdAdapter {};
