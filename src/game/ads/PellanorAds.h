#pragma once
#include "ads/AbstractAdvertising.h"
#include "engine/core/Task.h"

/// The house's own films, for when no network has one. The game's server decides whether they are shown. The
/// reward is earned however the player leaves the film.
class PellanorAds : public AbstractAdvertising {
public:
    std::string adsFolder;  // for video players that can't read the package
    /// Copies a film from the package there; false (logged) if that fails.
    Task<bool> CopyMp4ToPersistentDataPath(std::string fileName) const;

    void Start() override { FollowServer().Forget(); }
    void Destroy() override { m_isFollowing = false; }
    bool IsRewardedVideoLoaded(const std::string&) const override { return m_isEnabled; }
    bool CanShowRewardedVideo(const std::string&) const override { return m_isEnabled; }
    void ShowRewardedVideo(const std::string& adUnitId, bool reloadAfterDismiss, int unitID) override;
    bool IsRewardedVideoPlaying() const override { return m_isPlaying; }
    void SetUserId(const std::string& userId) override;

    // It has no other adverts, and tells developers so.
    void PrepareInterstitial(const std::string&) override { LacksInterstitials(); }
    bool IsInterstitialLoaded(const std::string&) const override;
    void ShowInterstitial(const std::string&, bool) override { LacksInterstitials(); }
    void ShowInsertAds(int scene) override;
    void ShowBanner() override { LacksBanners(); }
    void HideBanner() override { LacksBanners(); }
    void SetBannerPosition(BannerPosition) override { LacksBanners(); }

private:
    Task<> FollowServer();
    void Reward(int unitID);
    static void LacksInterstitials();
    static void LacksBanners();

    bool m_isEnabled = false;  // until the server's first answer
    bool m_isFollowing = true;
    bool m_isPlaying = false;
};
