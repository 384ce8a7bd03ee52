#include "ads/DummyAdAdapter.h"

#include "engine/core/Log.h"

namespace {
void Log(const std::string& text) {
    LogInfo("[DummyAdAdapter] " + text);
}
}  // namespace

void DummyAdAdapter::RegisterProvider(IAnalyticsService&) {
    Log("Analytics disabled for editor!");
}
void DummyAdAdapter::SetUserId(const std::string& userId) {
    LogInfo("设置广告用户id:" + userId);
}

void DummyAdAdapter::EnableRewardedVideo() {
    Log("Enabling rewarded video!");
}
void DummyAdAdapter::PrepareRewardedVideo(const std::string&) {
    Log("Preparing rewarded video!");
}
void DummyAdAdapter::ShowRewardedVideo(const std::string&, bool, int unitID) {
    Log("Showing rewarded video!");
    AdEventData data;
    data.ID = unitID;
    for (AdEvent event :
         {AdEvent::REWARDED_SHOWN, AdEvent::REWARDED_DISMISSED, AdEvent::REWARDED_REWARD_RECEIVED})
        Fire(event, data);
}

void DummyAdAdapter::PrepareInterstitial(const std::string& adUnitId) {
    Log("Preparing interstitial of type: " + adUnitId);
    Fire(AdEvent::INTERSTITIAL_LOADED);
}
void DummyAdAdapter::ShowInterstitial(const std::string& adUnitId, bool) {
    Log("Showing interstitial of type: " + adUnitId);
    Fire(AdEvent::INTERSTITIAL_SHOWN);
    Fire(AdEvent::INTERSTITIAL_DISMISSED);
}

void DummyAdAdapter::ShowBanner() {
    Log("Showing banner");
    Fire(AdEvent::BANNER_SHOWN);
}
void DummyAdAdapter::HideBanner() {
    Log("Hiding banner");
    Fire(AdEvent::BANNER_DISMISSED);
}
void DummyAdAdapter::SetBannerPosition(BannerPosition bannerPosition) {
    Log("Banner position is set to: " + EnumText(bannerPosition));
}
