#include "ads/Register.h"

#include "ads/Component_NGUI_VideoFailed.h"
#include "ads/Component_NGUI_WatchVideoAds.h"
#include "ads/Component_SimpleAds.h"
#include "ads/CoolDownInfo.h"
#include "ads/HUD_Button_Ad.h"
#include "ads/ReRir.h"
#include "ads/VideoHelper.h"
#include "ads/ZoPlayer.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "engine/core/Static.h"
#include "engine/platform/NativeSdk.h"
#include "engine/script/Console.h"
#include "engine/text/Localization.h"
#include "save/records/SettingsRecord.h"
#include "ui/HUDButtonSpotManager.h"

namespace {
/// How the last video offered by a script ended.
struct Offered {
    std::string outcome = "none";
};

Task<> OfferVideo() {
    Static<Offered>().outcome = "none";
    std::optional<bool> answer =
        co_await ReRir::ShowRewardVideoWithPopupNew(Localization::Get("Ads/Ads_Tips_7"), "test_video");
    Static<Offered>().outcome = !answer ? "closed" : *answer ? "rewarded" : "failed";
}
}  // namespace

void RegisterAds() {
    SceneScript::At(SceneMoment::LevelBegun, &ReRir::PrepareRewardedVideo);
    SceneScript::At(SceneMoment::MapBegun, &ReRir::PrepareRewardedVideo);
    RegisterComponent<VideoHelper>();
    RegisterComponent<CoolDownInfo>();
    RegisterComponent<Component_SimpleAds>();
    RegisterComponent<Component_NGUI_VideoFailed>();
    RegisterComponent<Component_NGUI_WatchVideoAds>();
    RegisterComponent<HUD_Button_Ad>();
    HUDButtonSpotManager::Add(
        {HUDButtonSharedSpotIDs::Ad, &HUD_Button_Ad::WantsToShow, &HUD_Button_Ad::AdButtonObj});
    SavedParts<SaveData_Settings>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_rvChaliceWatchCount, ZoPlayer::S().rvChaliceWatchCount);
        copy(saved.m_rvChaliceWatchTime, ZoPlayer::S().rvChaliceWatchTime);
        copy(saved.m_rvDragonSleepWatchCount, ZoPlayer::S().rvDragonSleepWatchCount);
        copy(saved.m_rvDragonSleepWatchTime, ZoPlayer::S().rvDragonSleepWatchTime);
    });
    SavedParts<SaveData_Settings>::Add([](SaveData_Settings&) {},
                                       [](const SaveData_Settings&) {
                                           ZoPlayer::S().ResetRvChaliceCount();
                                           ZoPlayer::S().ResetRvDragonSleepCount();
                                       });
    AddAdOptions();
    // Controls the device's networks: see `NativeSdk::Switch`.
    Console::AddCommand("ads",
                        [](const std::vector<std::string>& words) { NativeSdk::Switch("ads", words.at(0)); });
    Console::AddCommand("video", [](const std::vector<std::string>&) { OfferVideo().Forget(); });
    Console::AddValue("video", [] { return Static<Offered>().outcome; });
}
