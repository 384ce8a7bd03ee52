#pragma once
#include "ads/AbstractAdvertising.h"
#include "engine/core/Task.h"

/// Replaces a network: instead of showing a video, the device asks whether it was watched.
class NativeDialogAds : public AbstractAdvertising {
public:
    NativeDialogAds() : NativeDialogAds("测试视频广告", "[Editor]用户取消") {}

    void Start() override { Fire(AdEvent::REWARDED_LOADED); }
    void SetUserId(const std::string& userId) override;
    bool IsRewardedVideoLoaded(const std::string&) const override { return true; }
    bool CanShowRewardedVideo(const std::string&) const override { return true; }
    void ShowRewardedVideo(const std::string& adUnitId, bool reloadAfterDismiss, int unitID) override;
    bool IsRewardedVideoPlaying() const override { return m_isPlaying; }

protected:
    NativeDialogAds(const char* question, const char* refusal) : m_question(question), m_refusal(refusal) {}

private:
    Task<> Play(int unitID);

    const char *m_question, *m_refusal;  // the dialog's text, and the toast for a no
    bool m_isPlaying = false;
};

/// The same for a build that isn't approved by a store yet.
class TestInGameAds : public NativeDialogAds {
public:
    TestInGameAds() : NativeDialogAds("广告未审核,请选择结果", "播放失败") {}
};
