#include "ads/NativeDialogAds.h"

#include "engine/core/Log.h"
#include "platform/NativeMgr.h"
#include "popups/ToastMgr.h"

void NativeDialogAds::SetUserId(const std::string& userId) {
    LogInfo("[广告]设置用户Id:" + userId);
}

void NativeDialogAds::ShowRewardedVideo(const std::string&, bool, int unitID) {
    Play(unitID).Forget();
}

Task<> NativeDialogAds::Play(int unitID) {
    m_isPlaying = true;
    bool isWatched = co_await NativeMgr::Ins().ShowDialog("提示", m_question, "播放成功", "播放失败");
    m_isPlaying = false;
    if (isWatched) co_return m_rewardHelper->OnAdRewarded(unitID);
    ToastMgr::Toast(m_refusal);
    m_rewardHelper->OnAdClosed(unitID, true);  // otherwise the caller would wait forever
}
