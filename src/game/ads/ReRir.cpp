#include "ads/ReRir.h"

#include "ads/AbstractAdvertising.h"
#include "ads/PellanorAds.h"
#include "ads/ServerTicketMgr.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "platform/AndroidBridage.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "sound/AudioManager.h"

namespace {
constexpr double k_lateReward = 5;  // seconds after the end of a video

void OnLoaded(AdEvent event, const AdEventData& data);
void OnRewardReceived(AdEvent event, const AdEventData& data);
void OnRewardClosed(AdEvent event, const AdEventData& data);

struct Show {
    std::string tag;
    TaskSource<bool> isRewarded;
};
struct State {
    std::optional<Show> pending;
    int RewardVideoUnitID = 0;   // of the latest show
    Map<int, bool> isDelivered;  // whether a show's outcome was reported
    Shared<AdRewardHelper> rewardHelper = Make<AdRewardHelper>(&OnRewardReceived, k_lateReward);
    std::vector<Shared<AbstractAdvertising>> externalAds;
    Event<> loaded;

    static State& Get() { return Static<State>(); }
};

void Log(const std::string& text, const LogEventId& event = LoggerManager::NetWorkEventID) {
    LoggerManager::Logger().Debug(text, event);
}

// ---- The services ----

IAdvertising* Main() {
    return ServiceLocator::Instance().TryGetService<IAdvertising>();
}

IAdvertising* FindReady() {
    bool skipsMain = AndroidBridage::Ins().GetDisableDeviceAds() ||
                     (GameDebugHelper::S().isDebugMode && !SROptions::S().UseDefaultAds);
    if (IAdvertising* main = Main();
        main && !skipsMain && main->CanShowRewardedVideo(ReRir::ID_REWARDED_VIDEO))
        return main;
    for (const auto& ads : State::Get().externalAds)
        if (ads->CanShowRewardedVideo(ReRir::ID_REWARDED_VIDEO)) return ads.Get();
    return nullptr;
}

void ListenTo(IAdvertising& ads) {
    ads.AddListener(AdEvent::REWARDED_LOADED, &OnLoaded, false);
    ads.AddListener(AdEvent::REWARDED_REWARD_RECEIVED, &OnRewardReceived, false);
    ads.SetRewardHelper(State::Get().rewardHelper);
}
void ListenToMain(IAdvertising& ads) {
    ListenTo(ads);
    ads.AddListener(AdEvent::REWARDED_DISMISSED, &OnRewardClosed, false);
}

void OnLoaded(AdEvent, const AdEventData&) {
    State::Get().loaded.CallEach("OnRewardedVideoLoaded");
}

// ---- One show ----

Task<bool> Play(IAdvertising& ads, const std::string& tag) {
    State& state = State::Get();
    int id = ++state.RewardVideoUnitID;
    std::optional<Show> silenced = std::exchange(state.pending, Show{tag, {}});
    Task<bool> isRewarded = state.pending->isRewarded.GetTask();
    state.isDelivered.Set(id, false);
    state.rewardHelper->SetCurrentIndex(id);
    Log("准备播放广告:" + tag + "!", LoggerManager::NetWorkIronSourceID);
    state.rewardHelper->OnAdShow(id);
    if (GameDebugHelper::S().isDebugMode && SROptions::S().TEST_ADMOD_FAIL)
        state.rewardHelper->OnShowFailed(id);
    else
        ads.ShowRewardedVideo(ReRir::ID_REWARDED_VIDEO, true, id);
    if (silenced) silenced->isRewarded.Cancel();
    return isRewarded;
}

const char* ThanksFor(std::string_view tag) {
    if (tag == "UnlockPlusDragonPowerMap") return "Script/MapOpeningAdsEndTip";
    if (tag == "VezWorkerOrder") return "Script/HomeExplore_16";
    return "Ads/Ads_Tips_3";
}

void OnRewardReceived(AdEvent event, const AdEventData& data) {
    State& state = State::Get();
    if (!state.pending) return;
    Show show = *std::exchange(state.pending, {});  // callbacks may start the next one
    if (bool* isDelivered = state.isDelivered.Find(data.ID))
        *isDelivered = true;
    else
        Log(Format("视频广告发放奖励,但是没有该id对应的广告状态,可能广告已经关闭了较长时间:TAG={0} ID={1}",
                   show.tag, data.ID));
    bool isRewarded = event != AdEvent::REWARDED_FAILED;
    if (isRewarded) {
        ToastMgr::Toast(Localization::Get(ThanksFor(show.tag)));
        AudioManager::Play("SFX_GotWatchAdReward");
    }
    Log("广告:" + show.tag + "流程结束," + (isRewarded ? "成功" : "失败"),
        LoggerManager::NetWorkIronSourceID);
    show.isRewarded.Set(isRewarded);
}

/// If a reward doesn't come after the video, tells the player why.
Task<> CheckAdsStatus(int id) {
    co_await Delay(k_lateReward);
    const bool* isDelivered = State::Get().isDelivered.Find(id);
    if (!isDelivered) co_return;
    if (*isDelivered) {
        Log(Format("广告奖励检测,关闭当时未收到,但是奖励物品已经交付:ID={0}", id));
    } else {
        auto note = ModalGeneric1ButtonDefinition::Create(Localization::Get("Ads/Ads_Tips_1"),
                                                          Localization::Get("Ads/Ads_Tips_2"));
        note->IsUnexpected = true;  // by now, the player may be clicking on something else
        PopupManager::Show(note, PopupAdditionMode::REPLACE);
        Log(Format("广告奖励检测,一段时间后依然未收到奖励:ID={0},移除该状态", id));
    }
    State::Get().isDelivered.Remove(id);
}

void OnRewardClosed(AdEvent, const AdEventData& data) {
    const bool* isDelivered = State::Get().isDelivered.Find(data.ID);
    if (!isDelivered) return;
    if (*isDelivered)
        State::Get().isDelivered.Remove(data.ID);
    else
        CheckAdsStatus(data.ID).Forget();
}

/// An empty task if there is nothing to show.
Task<bool> BeginFilm(const std::string& tag) {
    if (IAdvertising* ads = FindReady()) return Play(*ads, tag);
    ToastMgr::Toast(Localization::Get("Script/UnityAdsNotInit"));
    return {};
}

/// The player pays for a ticket instead of watching, or watches if there isn't enough copper. A ticket that
/// comes too late, or after the player has left the scene for the reward, is kept for the next time.
Task<> Skip(std::string tag, double timeout, TaskSource<bool> isRewarded) {
    auto tickets = Make<ServerTicketMgr>();
    auto isStillThere = [scene = Game::S().SceneChangedTime] {
        return Game::S().SceneChangedTime == scene && !Game::S().IsChangingScenes;
    };
    bool showsPanel = tag == "bringhomevideo" || tag == "MakeOrbM";
    if (showsPanel) PopupManager::ShowLoadingPanel("loading...");
    Task<std::string> purchase = tickets->BuyAds();
    bool isInTime = co_await WhenAny(purchase, Delay(timeout)) == 0;
    std::string ticket = isInTime && !purchase.HasFailed() ? purchase.Result() : "";
    if (isInTime && ticket.empty() && isStillThere()) {
        if (showsPanel) PopupManager::HideLoadingPanel();
        Task<bool> film = BeginFilm(tag);
        try {
            isRewarded.Set(film && co_await film);
        } catch (const CancelledError&) {
            isRewarded.Cancel();
        }
        co_return;
    }
    if (ticket.empty()) {
        ToastMgr::Toast(Localization::Get("Ads/BuyAds_2"));
    } else if (!isStillThere()) {
        ToastMgr::Toast(Localization::Get("Ads/BuyAds_5"));
        ticket.clear();
    } else if (!GameSettings::S().DontShowSkipSuccess) {
        ToastMgr::Toast(Localization::Get("Ads/BuyAds_1"));
    }
    isRewarded.Set(!ticket.empty());
    if (!ticket.empty()) co_await tickets->ConsumeTicket(ticket);
    if (showsPanel) PopupManager::HideLoadingPanel();
}

/// Whether the reward was earned in time; an empty task if there is nothing to show.
Task<bool> Begin(const std::string& tag, double timeout) {
    if (GameSettings::S().SkipAdsUseCopper) {
        TaskSource<bool> isRewarded;
        Skip(tag, timeout, isRewarded).Forget();
        return isRewarded.GetTask();
    }
    return BeginFilm(tag);
}

Task<> Tell(Task<bool> isRewarded, ReRir::Outcome onOutcome) {
    onOutcome(co_await isRewarded);
}

// ---- Behind a question ----

Task<> Offer(Shared<ModalDialogDefinition> question, std::string tag, Callback<void()> onReward,
             VideoPopup popup) {
    bool isWanted = co_await PopupManager::ShowAsync(question, popup.mode);
    popup.closeCallback();
    if (!isWanted) co_return popup.declineCallback();
    if (!popup.modalName.empty()) PopupManager::RemoveFromQueue(popup.modalName);
    if (onReward.IsStale() || (popup.isOfUse && !popup.isOfUse())) co_return;
    Task<bool> isRewarded = Begin(tag, ReRir::k_patience);
    if (isRewarded && co_await isRewarded) onReward();
}

Task<std::optional<bool>> Ask(std::string body) {
    return PopupManager::ShowAsyncThird(Make<ModalDialogDefinition_FocusObj>(
        Localization::Get("Script/Ads_title"), std::move(body), "ModalDialogAdsWin_Async"));
}

Task<bool> Watch(std::string tag, std::string modalName) {
    bool isRewarded = co_await ReRir::AwaitRewardedVideo(tag);
    if (!modalName.empty()) PopupManager::RemoveFromQueue(modalName);
    co_return isRewarded;
}
}  // namespace

void ReRir::ShowRewardVideoWithPopup(std::string body, std::string videoTag, Callback<void()> onReward,
                                     VideoPopup popup) {
    auto question = Make<ModalGeneric2ButtonDefinition>(Localization::Get("Script/Ads_title"),
                                                        std::move(body), "", popup.prefabName);
    Offer(question, std::move(videoTag), std::move(onReward), std::move(popup)).Forget();
}

Task<std::optional<bool>> ReRir::ShowRewardVideoWithPopupNew(std::string body, std::string videoTag,
                                                             Outcome onOutcome, std::string modalName) {
    std::optional<bool> answer = co_await Ask(body);
    if (answer == true) Tell(Watch(videoTag, modalName), onOutcome).Forget();
    co_return answer;
}

Task<std::optional<bool>> ReRir::ShowRewardVideoWithPopupNew(std::string body, std::string videoTag,
                                                             std::string modalName) {
    std::optional<bool> answer = co_await Ask(body);
    if (answer == true) answer = co_await Watch(videoTag, modalName);
    co_return answer;
}

Task<bool> ReRir::AwaitRewardedVideo(std::string videoTag, double defaultTimeout) {
    try {
        Task<bool> isRewarded = Begin(videoTag, defaultTimeout);
        co_return isRewarded&& co_await isRewarded;
    } catch (const CancelledError&) {  // another show has started
        co_return false;
    }
}

void ReRir::ShowRewardedVideo(std::string callbackTag, Outcome onOutcome, double defaultTimeout) {
    if (Task<bool> isRewarded = Begin(callbackTag, defaultTimeout))
        Tell(isRewarded, std::move(onOutcome)).Forget();
}

bool ReRir::CanShowRewardedVideo() {
    return !FablecrestAppConfig::CHILD_MODE_ON() && FindReady();
}

bool ReRir::IsPlayingRewardVideo() {
    if (IAdvertising* main = Main(); main && main->IsRewardedVideoPlaying()) return true;
    for (const auto& ads : State::Get().externalAds)
        if (ads->IsRewardedVideoPlaying()) return true;
    return false;
}

void ReRir::Init() {
    if (IAdvertising* main = Main()) ListenToMain(*main);
    AddExternalAds(Make<PellanorAds>());
}

void ReRir::Destroy() {
    auto forget = [](IAdvertising& ads) {
        ads.RemoveListener(AdEvent::REWARDED_LOADED, &OnLoaded);
        ads.RemoveListener(AdEvent::REWARDED_REWARD_RECEIVED, &OnRewardReceived);
    };
    if (IAdvertising* main = Main()) forget(*main);
    for (const auto& ads : State::Get().externalAds) forget(*ads);
}

void ReRir::PrepareRewardedVideo() {
    IAdvertising* main = Main();
    if (!main || FablecrestAppConfig::CHILD_MODE_ON() || main->IsRewardedVideoLoaded(ID_REWARDED_VIDEO) ||
        main->IsRewardedVideoLoading(ID_REWARDED_VIDEO))
        return;
    main->PrepareRewardedVideo(ID_REWARDED_VIDEO);
}

void ReRir::SetUserId(const std::string& userId) {
    if (IAdvertising* main = Main()) main->SetUserId(userId);
}
void ReRir::ShowInsertAds(int id) {
    if (IAdvertising* main = Main()) main->ShowInsertAds(id);
}
Event<>& ReRir::OnRewardedVideoLoaded() {
    return State::Get().loaded;
}

void ReRir::ReplaceService(Shared<AbstractAdvertising> ads) {
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IAdvertising>(ads));
    ListenToMain(*ads);
}

void ReRir::AddExternalAds(Shared<AbstractAdvertising> ads) {
    ads->Awake();
    ads->Start();
    ListenTo(*ads);
    State::Get().externalAds.push_back(ads);
}
