#include "services/ads/HalyardAds.h"

#include "core/events/GameEventMgr.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "platform/sdk/IHalyardCombine.h"
#include "save/store/IPersistencyService.h"
#include "ui/ToastMgr.h"

void HalyardAds::Awake() {
    // As the settings' switch keeps it.
    GameSettings::S().AdsPersonalization = ZoServices::GetDB().GetBool("quick_ads_personalization", true);
    HalyardBridge::Instance().SetRewardAdCallback({.OnRewardedCallback = {this, &HalyardAds::OnRewarded},
                                                   .OnFailedCallback = {this, &HalyardAds::OnFailed},
                                                   .OnShowCallback = {},
                                                   .OnClosedCallback = {this, &HalyardAds::OnClosed}});
    TellPersonalization();
    GameEventMgr::Instance().AddEventListener(EVENT_ID::ADS_PERSONALIZATION,
                                              {this, [] { TellPersonalization(); }});
}

void HalyardAds::TellPersonalization() {
    bool isAllowed = GameSettings::S().AdsPersonalization;
    HalyardBridge::Instance().SetPersonalRecommend(isAllowed);
    LoggerManager::GetLogger<HalyardAds>().Debug(Format("设置个性化:{0}", isAllowed));
}

bool HalyardAds::IsRewardedVideoLoaded(const std::string&) const {
    return HalyardBridge::Instance().IsLoadedRewardAdAd();
}

void HalyardAds::ShowRewardedVideo(const std::string&, bool, int unitID) {
    m_isPlaying = true;
    m_unitID = unitID;
    HalyardBridge::Instance().ShowRewardAd();
}

void HalyardAds::OnRewarded() {
    m_isPlaying = false;
    LoggerManager::GetLogger<HalyardAds>().Debug(Format("[{0}]收到奖励回调", m_unitID));
    m_rewardHelper->OnAdRewarded(m_unitID);
}

void HalyardAds::OnClosed() {
    m_isPlaying = false;
    LoggerManager::GetLogger<HalyardAds>().Debug(Format("[{0}]收到关闭回调", m_unitID));
    m_rewardHelper->OnAdClosed(m_unitID, true);
}

void HalyardAds::OnFailed(std::string message) {
    m_isPlaying = false;
    ToastMgr::Toast(Localization::Get("Ads/Ads_Failed"));
    LoggerManager::GetLogger<HalyardAds>().Error(
        Format("[{0}]广告sdk返回错误:{1}", m_unitID, message.empty() ? "null" : message));
    m_rewardHelper->OnShowFailed(m_unitID);
}
