#include "ads/HalyardAds.h"

#include "core/events/GameEventMgr.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ToastMgr.h"
#include "save/store/IPersistencyService.h"

void HalyardAds::Awake() {
    // As stored by the switch in the settings.
    GameSettings::S().AdsPersonalization = ZoServices::GetDB().GetBool("quick_ads_personalization", true);
    HalyardBridge::Instance().SetRewardAdCallback(
        {.OnRewardedCallback = {this, [this] { OnAdsResult(Result::Rewarded); }},
         .OnFailedCallback = {this, [this](std::string message) { OnAdsResult(Result::Failed, message); }},
         .OnShowCallback = {},
         .OnClosedCallback = {this, [this] { OnAdsResult(Result::Closed); }}});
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

bool HalyardAds::IsRewardedVideoPlaying() const {
    constexpr double k_longestFilm = 120;  // seconds
    return m_playsSince && Time::FrameClock() - *m_playsSince < k_longestFilm;
}

void HalyardAds::ShowRewardedVideo(const std::string&, bool, int unitID) {
    m_playsSince = Time::FrameClock();
    m_unitID = unitID;
    HalyardBridge::Instance().ShowRewardAd();
}

void HalyardAds::OnAdsResult(Result result, const std::string& message) {
    const CategoryLogger logger = LoggerManager::GetLogger<HalyardAds>();
    if (result == Result::Loaded) {
        AdEventData data;
        data.ID = m_unitID;
        return Fire(AdEvent::REWARDED_LOADED, data);
    }
    m_playsSince.reset();
    switch (result) {
        case Result::Rewarded:
            logger.Debug(Format("[{0}]收到奖励回调", m_unitID));
            return m_rewardHelper->OnAdRewarded(m_unitID);
        case Result::Closed:
            logger.Debug(Format("[{0}]收到关闭回调", m_unitID));
            return m_rewardHelper->OnAdClosed(m_unitID, true);
        case Result::NotReady: ToastMgr::Toast(Localization::Get("Ads/Ads_NotReady")); break;
        default:
            ToastMgr::Toast(Localization::Get("Ads/Ads_Failed"));
            logger.Error(Format("[{0}]广告sdk返回错误:{1}", m_unitID, message.empty() ? "null" : message));
    }
    m_rewardHelper->OnShowFailed(m_unitID);  // otherwise the caller would wait forever
}
