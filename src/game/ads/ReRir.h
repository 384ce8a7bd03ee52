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
    std::string modalName;           // queued popups with this template are removed if the player agrees
    Callback<void()> closeCallback;  // after any answer, even a yes
    Callback<void()> declineCallback;
    Callback<bool()> isOfUse;  // checked on a yes: the film's reward may have become pointless
    PopupAdditionMode mode = PopupAdditionMode::STACK;
    std::string prefabName = "ModalDialogAdsWin";
};

/// Videos that players can watch for a reward. To offer one, show a button while `CanShowRewardedVideo()` is
/// true, and ask with one call:
///
///     ReRir::ShowRewardVideoWithPopup(Localization::Get("Ads/Ads_Tips_7"), "UnlockLevel",
///                                     {this, &LevelPanel::LowerPrices});
///
/// The tag identifies the offer in logs, and chooses what players are told. Only one show can be awaited:
/// starting a second one before the first has its outcome silences the first.
struct ReRir {
    static constexpr const char* ID_REWARDED_VIDEO = "REWARDED_VID";
    static constexpr double k_patience = 30;  // seconds, for the ticket that skips a video
    static constexpr int k_longest = 30;      // seconds: what comes this soon by itself needs no video

    static bool CanShowRewardedVideo();
    static bool IsPlayingRewardVideo();

    /// Asks the player, shows the video, and calls back if the reward was earned.
    static void ShowRewardVideoWithPopup(std::string body, std::string videoTag, Callback<void()> onReward,
                                         VideoPopup popup = {});

    using Outcome = Callback<void(bool isRewarded)>;
    /// Returns the player's answer to the question, or none if it was just closed. After a yes the outcome
    /// follows, even if there was nothing to show; then queued popups named `modalName` are removed. Given;
    /// nothing in the game uses it.
    static Task<std::optional<bool>> ShowRewardVideoWithPopupNew(std::string body, std::string videoTag,
                                                                 Outcome onOutcome,
                                                                 std::string modalName = {});
    /// The same for tasks: true once the reward is earned.
    static Task<std::optional<bool>> ShowRewardVideoWithPopupNew(std::string body, std::string videoTag,
                                                                 std::string modalName = {});
    /// Without asking. If there is nothing to show, tells the player, and may never call back.
    static void ShowRewardedVideo(std::string callbackTag, Outcome onOutcome,
                                  double defaultTimeout = k_patience);
    /// The same for callers that must know how it ended: also false if there is nothing to show, or if
    /// another show replaces it.
    static Task<bool> AwaitRewardedVideo(std::string videoTag, double defaultTimeout = k_patience);

    // ---- For the game's own course ----
    /// Call it once, when the services are ready.
    static void Init();
    static void Destroy();
    static void PrepareRewardedVideo();
    static void SetUserId(const std::string& userId);
    /// An advert between two scenes, for the place that requests it.
    static void ShowInsertAds(int id);
    static Event<>& OnRewardedVideoLoaded();

    // ---- Providers ----
    /// Replaces the main service.
    static void ReplaceService(Shared<AbstractAdvertising> ads);
    /// Used, in the order in which they were added, if the main service has nothing to show.
    static void AddExternalAds(Shared<AbstractAdvertising> ads);
};
