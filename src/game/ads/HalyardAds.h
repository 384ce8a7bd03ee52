#pragma once
#include <optional>

#include "ads/AbstractAdvertising.h"

/// Films from the networks in the device's SDK, which chooses one and reports how it ended.
class HalyardAds : public AbstractAdvertising {
public:
    void Awake() override;
    bool IsRewardedVideoLoaded(const std::string&) const override;
    bool CanShowRewardedVideo(const std::string& unitType) const override {
        return IsRewardedVideoLoaded(unitType);
    }
    void ShowRewardedVideo(const std::string& adUnitId, bool reloadAfterDismiss, int unitID) override;
    /// The game pauses during a film, but not forever if it is never heard of again. Its reward still counts.
    bool IsRewardedVideoPlaying() const override;

    /// What the SDK reports about a film; this must mean the latest one, as the SDK doesn't say.
    ENUM_IN_CLASS(Result, NotReady = -2, Failed, Loaded, Rewarded, Closed)
    void OnAdsResult(Result result, const std::string& message = {});

private:
    /// Tells the networks whether they may personalise films.
    static void TellPersonalization();

    int m_unitID = 0;                    // of the latest show
    std::optional<double> m_playsSince;  // on the frame's clock
};
