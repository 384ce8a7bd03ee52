#include "ads/PellanorAds.h"

#include "ads/VideoHelper.h"
#include "core/app/SROptions.h"
#include "core/app/Utils.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/platform/Device.h"
#include "engine/text/Localization.h"
#include "popups/ToastMgr.h"

namespace {
constexpr double k_checkSeconds = 100;

void Debug(const std::string& text) {
    if (Build::IsDevelopment() || GameDebugHelper::S().isDebugMode) LogInfo("[PellanorADS]:" + text);
}
}  // namespace

Task<> PellanorAds::FollowServer() {
    while (m_isFollowing) {
        m_isEnabled = co_await Utils::CheckRewardVideo() == "1";
        co_await Delay(k_checkSeconds);
    }
}

void PellanorAds::ShowRewardedVideo(const std::string&, bool, int unitID) {
    Ref<VideoHelper> screen = VideoHelper::Ins();
    if (!m_isEnabled || !screen) {
        Debug("广告不可用");
        ToastMgr::Toast("[Pellanor]" + Localization::Get("Script/UnityAdsPlayError"));
        return m_rewardHelper->OnShowFailed(unitID);  // otherwise the caller would wait forever
    }
    Debug("调用Pellanor");
    LogInfo("[Pellanor]调用视频广告");
    screen->PlayVideo({this, [=, this](bool) { Reward(unitID); }});
    m_isPlaying = true;  // only now has the previous one ended
}

void PellanorAds::Reward(int unitID) {
    Debug("视频播放完成");
    m_isPlaying = false;
    if (!HasListener(AdEvent::REWARDED_REWARD_RECEIVED)) return LogInfo("没有找到视频奖励回调函数");
    LogInfo("发送视频奖励");
    m_rewardHelper->OnAdRewarded(unitID);
}

void PellanorAds::SetUserId(const std::string& userId) {
    LogInfo("[广告]设置用户Id:" + userId);
}

// ---- Unsupported ----

bool PellanorAds::IsInterstitialLoaded(const std::string&) const {
    LacksInterstitials();
    return false;
}
void PellanorAds::ShowInsertAds(int) {
    Debug("暂未支持插屏广告");
}
void PellanorAds::LacksInterstitials() {
    Debug("暂未集成插屏广告");
}
void PellanorAds::LacksBanners() {
    Debug("暂未集成banner广告");
}
