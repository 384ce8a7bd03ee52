#pragma once
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "popups/ModalDialogDefinition.h"

class AbstractAdvertising;

/// How a video is offered.
struct VideoPopup {
    std::string modalName;           // queued popups of this template go when the player agrees
    Callback<void()> closeCallback;  // once he has answered, also with a yes
    Callback<void()> declineCallback;
    Callback<bool()> isOfUse;  // asked when he agrees: what the film was for may have come by itself
    PopupAdditionMode mode = PopupAdditionMode::STACK;
    std::string prefabName = "ModalDialogAdsWin";
};

/// Videos that the player may watch for a reward. Whoever offers one shows the button while
/// `CanShowRewardedVideo()` is true, and asks with one call:
///
///     ReRir::ShowRewardVideoWithPopup(Localization::Get("Ads/Ads_Tips_7"), "UnlockLevel",
///                                     {this, &LevelPanel::LowerPrices});
///
/// The tag names the offer in logs, and to players who skip videos. Only one show can be awaited: a second
/// one that begins before the first has its outcome silences the first.
struct ReRir {
    static constexpr const char* ID_REWARDED_VIDEO = "REWARDED_VID";
    static constexpr double k_patience = 30;  // seconds, for the ticket that skips a video
    static constexpr int k_longest = 30;      // seconds: what comes by itself within them needs no video

    static bool CanShowRewardedVideo();
    static bool IsPlayingRewardVideo();

    /// Asks the player, shows the video, and calls back if it earned the reward.
    static void ShowRewardVideoWithPopup(std::string body, std::string videoTag, Callback<void()> onReward,
                                         VideoPopup popup = {});

    using Outcome = Callback<void(bool isRewarded)>;
    /// Gives the player's answer to the question, nothing when he only closed it. After a yes the outcome
    /// follows, also when there was nothing to show; then queued popups named `modalName` go. Given; nothing
    /// in the game uses it.
    static Task<std::optional<bool>> ShowRewardVideoWithPopupNew(std::string body, std::string videoTag,
                                                                 Outcome onOutcome,
                                                                 std::string modalName = {});
    /// The same for tasks: true once the reward is earned.
    static Task<std::optional<bool>> ShowRewardVideoWithPopupNew(std::string body, std::string videoTag,
                                                                 std::string modalName = {});
    /// Without a question. When there is nothing to show, the player is told, and nobody called.
    static void ShowRewardedVideo(std::string callbackTag, Outcome onOutcome,
                                  double defaultTimeout = k_patience);
    /// The same for who must know its end: false also when there is nothing to show, or when another show
    /// takes its place.
    static Task<bool> AwaitRewardedVideo(std::string videoTag, double defaultTimeout = k_patience);

    // ---- For the game's course ----
    /// Once, when the services are there.
    static void Init();
    static void Destroy();
    static void PrepareRewardedVideo();
    static void SetUserId(const std::string& userId);
    /// An advert between two scenes, by the place that asks for it.
    static void ShowInsertAds(int id);
    static Event<>& OnRewardedVideoLoaded();

    // ---- Who shows them ----
    /// Takes the place of the main service.
    static void ReplaceService(Shared<AbstractAdvertising> ads);
    /// Asked, in the order of their coming, when the main service has nothing to show.
    static void AddExternalAds(Shared<AbstractAdvertising> ads);
};
