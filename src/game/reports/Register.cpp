#include "reports/Register.h"

#include "ads/Component_NGUI_VideoFailed.h"
#include "ads/Component_NGUI_WatchVideoAds.h"
#include "ads/Component_SimpleAds.h"
#include "ads/CoolDownInfo.h"
#include "ads/HUD_Button_Ad.h"
#include "ads/ReRir.h"
#include "ads/VideoHelper.h"
#include "core/game/LoadScript.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Static.h"
#include "engine/platform/NativeSdk.h"
#include "engine/script/Console.h"
#include "engine/text/Localization.h"
#include "localserver/LocalServer.h"
#include "popups/ToastMgr.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"
#include "save/records/SettingsRecord.h"
#include "server/client/GameServer.h"
#include "services/CRMAttributeManagementService.h"
#include "services/InnerMetrics.h"
#include "services/ZoPlayer.h"
#include "services/policy/GDPRClientService.h"
#include "services/policy/GDPRDialogs.h"
#include "ui/HUDButtonSpotManager.h"

namespace {
/// How the last video that a script offered has ended.
struct Offered {
    std::string outcome = "none";
};

Task<> OfferVideo() {
    Static<Offered>().outcome = "none";
    std::optional<bool> answer =
        co_await ReRir::ShowRewardVideoWithPopupNew(Localization::Get("Ads/Ads_Tips_7"), "test_video");
    Static<Offered>().outcome = !answer ? "closed" : *answer ? "rewarded" : "failed";
}

/// told EVENT [KEY VALUE] COUNT: how often the collector has heard of it, with that value.
void CheckTold(const std::vector<std::string>& words) {
    bool hasValue = words.size() > 2;
    int64_t told =
        GameServer::Inside()->CountEvents(words.at(0), hasValue ? words[1] : "", hasValue ? words.at(2) : "");
    if (std::to_string(told) != words.back())
        throw FormatError("the collector has heard " + std::to_string(told) + " times of " + words[0]);
}

using DialogType = GDPRDialogController::DialogType;
Ref<GDPRDialogController> PolicyDialogs() {
    return dynamic_cast<GDPRClientService&>(ZoServices::GetGDPRService()).Dialogs();
}
}  // namespace

void RegisterServices() {
    RegisterGDPRDialogs();
    SceneScript::At(SceneMoment::LevelBegun, &ReRir::PrepareRewardedVideo);
    SceneScript::At(SceneMoment::MapBegun, &ReRir::PrepareRewardedVideo);
    SaveFileKind::Register<SaveData_InnerMetrics>(ZoSaveLoad::METRICS);
    ZoSaveLoad::RegisterEssential(ZoSaveLoad::METRICS, [] { return records::Export(InnerMetrics::S()); });
    LoadScript::Restore(LoadScriptID::LoadInnerMetrics, [] {
        ZoSaveLoad::Restore<SaveData_InnerMetrics>(ZoSaveLoad::METRICS, &InnerMetrics::Init);
    });
    RegisterComponent<VideoHelper>();
    RegisterComponent<CoolDownInfo>();
    RegisterComponent<Component_SimpleAds>();
    RegisterComponent<Component_NGUI_VideoFailed>();
    RegisterComponent<Component_NGUI_WatchVideoAds>();
    RegisterComponent<CRMAttributeHelper>();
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
    AddServiceOptions();
    // What the device's networks do: see `NativeSdk::Switch`.
    Console::AddCommand("ads",
                        [](const std::vector<std::string>& words) { NativeSdk::Switch("ads", words.at(0)); });
    Console::AddCommand("video", [](const std::vector<std::string>&) { OfferVideo().Forget(); });
    Console::AddValue("video", [] { return Static<Offered>().outcome; });
    Console::AddCommand("told", &CheckTold);
    // policy DIALOG ...: the dialogs of the data policy, one after the other.
    Console::AddCommand("policy", [](const std::vector<std::string>& words) {
        for (const std::string& word : words)
            PolicyDialogs()->BuildQueue().Add(ParseEnum<DialogType>(word).value(),
                                              {.SHOW_WITH_ALLOW_DENY = true});
        PolicyDialogs()->Dequeue();
    });
    Console::AddValue("policy", [] {
        bool isUp = ServiceLocator::Instance().HasService<IGDPRClientService>();
        return EnumText(isUp ? PolicyDialogs()->CurrentDialogType() : DialogType::None);
    });
    Console::AddValue("consent", [] { return EnumText(ZoServices::GetGDPRService().GetConsentStatus()); });
}
