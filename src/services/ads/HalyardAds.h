#pragma once
#include "services/ads/AbstractAdvertising.h"

/// Films of the networks that the device's SDK brings along: it chooses one, and says how the film ended.
class HalyardAds : public AbstractAdvertising {
public:
    void Awake() override;
    bool IsRewardedVideoLoaded(const std::string&) const override;
    bool CanShowRewardedVideo(const std::string& unitType) const override {
        return IsRewardedVideoLoaded(unitType);
    }
    void ShowRewardedVideo(const std::string& adUnitId, bool reloadAfterDismiss, int unitID) override;
    bool IsRewardedVideoPlaying() const override { return m_isPlaying; }

private:
    void OnRewarded();
    void OnClosed();
    void OnFailed(std::string message);
    /// Whether the networks may choose films by what the player likes.
    static void TellPersonalization();

    int m_unitID = 0;  // of the latest show: the SDK doesn't tell which one it means
    bool m_isPlaying = false;
};
