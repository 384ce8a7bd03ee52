#include "services/ads/PellanorAds.h"

#include "core/app/Utils.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "services/ads/VideoHelper.h"
#include "ui/ToastMgr.h"

namespace {
constexpr double k_checkSeconds = 100;
}

Task<> PellanorAds::FollowServer() {
    while (m_isFollowing) {
        m_isEnabled = co_await Utils::CheckRewardVideo() == "1";
        co_await Delay(k_checkSeconds);
    }
}

void PellanorAds::ShowRewardedVideo(const std::string&, bool, int unitID) {
    Ref<VideoHelper> screen = VideoHelper::Ins();
    if (!m_isEnabled || !screen) {
        LogInfo("[PellanorADS]:广告不可用");
        ToastMgr::Toast("[Pellanor]" + Localization::Get("Script/UnityAdsPlayError"));
        return m_rewardHelper->OnShowFailed(unitID);  // else whoever offered the film would wait for ever
    }
    LogInfo("[Pellanor]调用视频广告");
    screen->PlayVideo({this, [=, this](bool) { Reward(unitID); }});
    m_isPlaying = true;  // now that the one before has ended
}

void PellanorAds::Reward(int unitID) {
    LogInfo("[Pellanor]发送视频奖励");
    m_isPlaying = false;
    m_rewardHelper->OnAdRewarded(unitID);
}
