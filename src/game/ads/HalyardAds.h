#pragma once
#include <optional>

#include "ads/AbstractAdvertising.h"

/// Films of the networks that the device's SDK brings along: it chooses one, and says how the film ended.
class HalyardAds : public AbstractAdvertising {
public:
    void Awake() override;
    bool IsRewardedVideoLoaded(const std::string&) const override;
    bool CanShowRewardedVideo(const std::string& unitType) const override {
        return IsRewardedVideoLoaded(unitType);
    }
    void ShowRewardedVideo(const std::string& adUnitId, bool reloadAfterDismiss, int unitID) override;
    /// The game rests meanwhile, but not for ever when nothing is heard of a film. Its reward still counts.
    bool IsRewardedVideoPlaying() const override;

    /// What the SDK says of a film: the latest one, as it doesn't tell which one it means.
    ENUM_IN_CLASS(Result, NotReady = -2, Failed, Loaded, Rewarded, Closed)
    void OnAdsResult(Result result, const std::string& message = {});

private:
    /// Whether the networks may choose films by what the player likes.
    static void TellPersonalization();

    int m_unitID = 0;                    // of the latest show
    std::optional<double> m_playsSince;  // on the frame's clock
};
