#include <thread>

#include "ads/DummyAdAdapter.h"
#include "ads/NativeDialogAds.h"
#include "ads/ReRir.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/platform/NativeDialog.h"
#include "engine/ui/UiToggle.h"
#include "loot/Currencies.h"
#include "tests/base/server/client/SignedIn.h"
#include "tests/game/ui/UiTesting.h"

namespace {
/// A network whose videos end when the test decides.
struct Network : AbstractAdvertising {
    explicit Network(bool hasVideo = true) : hasVideo(hasVideo) {}
    bool CanShowRewardedVideo(const std::string&) const override { return hasVideo; }
    void ShowRewardedVideo(const std::string&, bool, int unitID) override { shows.push_back(unitID); }
    bool IsRewardedVideoPlaying() const override { return isPlaying; }
    AdRewardHelper& Helper() { return *m_rewardHelper; }
    using AbstractAdvertising::Fire;

    bool hasVideo, isPlaying = false;
    std::vector<int> shows;
};

void RunSeconds(double seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) RunFrame();
}

struct Heard : Object {
    std::string text;
    ReRir::Outcome Listen(const std::string& name) {
        return {this, [=, this](bool isRewarded) { text += name + (isRewarded ? "+ " : "- "); }};
    }
};
}  // namespace

TEST(AdRewardHelper, ARewardCountsUntilFiveSecondsAfterTheVideo) {
    struct Case {
        double closed, failed, rewarded;  // when the network reports each event; 0 for never
        const char* outcome;
    };
    for (Case each : {Case{2, 0, 1, "rewarded 1"}, Case{1, 0, 4, "rewarded 4"}, Case{1, 0, 7, "failed 6"},
                      Case{0, 1, 0, "failed 6"}, Case{0, 1, 3, "rewarded 3"}}) {
        struct Listener : Object {
            void Hear(AdEvent event, const AdEventData&) {
                outcome += event == AdEvent::REWARDED_FAILED ? "failed " : "rewarded ";
                outcome += std::to_string(frame / 60);
            }
            std::string outcome;
            int frame = 0;
        };
        auto listener = Make<Listener>();
        auto helper = Make<AdRewardHelper>(AdRewardHelper::RewardAction{listener.Get(), &Listener::Hear}, 5);
        helper->SetCurrentIndex(1);
        helper->OnAdShow(1);
        for (int& frame = listener->frame; frame < 60 * 12; ++frame, RunFrame()) {
            if (frame == each.closed * 60 && frame) helper->OnAdClosed(1, true);
            if (frame == each.failed * 60 && frame) helper->OnShowFailed(1);
            if (frame == each.rewarded * 60 && frame) helper->OnAdRewarded(1);
        }
        EXPECT_EQ(listener->outcome, each.outcome);
    }
}

TEST(ReRir, TheFirstServiceThatHasAVideoShowsIt) {
    struct Case {
        bool main, second, third, usesDefault;
        const char* shows;
    };
    for (Case each : {Case{true, true, true, true, "100"}, Case{false, true, true, true, "010"},
                      Case{false, false, true, true, "001"}, Case{true, true, true, false, "010"},
                      Case{false, false, false, true, "000"}}) {
        ResetEngine();
        GameDebugHelper::S().isDebugMode = true;
        SROptions::S().UseDefaultAds = each.usesDefault;
        Shared<Network> networks[] = {Make<Network>(each.main), Make<Network>(each.second),
                                      Make<Network>(each.third)};
        ReRir::ReplaceService(networks[0]);
        for (int i : {1, 2}) ReRir::AddExternalAds(networks[i]);
        std::string shows = each.shows;
        EXPECT_EQ(ReRir::CanShowRewardedVideo(), shows != "000");
        auto heard = Make<Heard>();
        ReRir::ShowRewardedVideo("test", heard->Listen("a"));
        std::string shown;
        for (auto& network : networks) {
            shown += std::to_string(network->shows.size());
            if (!network->shows.empty()) network->Helper().OnAdRewarded(1);
        }
        EXPECT_EQ(shown, shows);
        EXPECT_EQ(heard->text, shows == "000" ? "" : "a+ ");
    }
}

TEST(ReRir, AFilmThatFailsIsNotRewarded) {
    GameDebugHelper::S().isDebugMode = SROptions::S().TEST_ADMOD_FAIL = true;
    ReRir::ReplaceService(Make<Network>());
    auto heard = Make<Heard>();
    ReRir::ShowRewardedVideo("test", heard->Listen("a"));
    RunSeconds(6);
    EXPECT_EQ(heard->text, "a- ");
}

TEST(ReRir, ANewVideoSilencesTheListenerOfThePreviousOne) {
    auto network = Make<Network>();
    ReRir::ReplaceService(network);
    auto heard = Make<Heard>();
    ReRir::ShowRewardedVideo("test", heard->Listen("a"));
    ReRir::ShowRewardedVideo("test", heard->Listen("b"));
    ASSERT_EQ(network->shows, (std::vector{1, 2}));
    // The SDK reports from its own thread.
    std::thread([&] { network->Helper().OnAdRewarded(1); }).join();
    RunFrame();
    network->Helper().OnShowFailed(1);
    RunSeconds(6);
    EXPECT_EQ(heard->text, "");
    std::thread([&] { network->Helper().OnAdRewarded(2); }).join();
    EXPECT_EQ(heard->text, "");
    RunFrame();
    EXPECT_EQ(heard->text, "b+ ");

    // A listener of one event may start the next video.
    auto first = Make<Heard>();
    ReRir::ShowRewardedVideo(
        "test", {first.Get(), [&](bool) { ReRir::ShowRewardedVideo("test", first->Listen("next")); }});
    network->Helper().OnAdRewarded(3);
    network->Helper().OnAdRewarded(4);
    EXPECT_EQ(first->text, "next+ ");
}

struct VideoOffers : GameScreen {};

TEST_F(VideoOffers, ReportTheirOutcome) {
    struct Case {
        const char* button;
        bool hasVideo, isRewarded;
        std::string reward, answer, outcome, awaited;  // for each way to ask
    };
    for (const Case& each :
         {Case{"Yes", true, true, "reward ", "yes", "+ ", "yes"},
          Case{"Yes", true, false, "", "yes", "- ", "no"}, Case{"Yes", false, false, "", "yes", "- ", "no"},
          Case{"No", true, true, "", "no", "", "no"}, Case{"Close", true, true, "", "none", "", "none"}}) {
        auto network = Make<Network>(each.hasVideo);
        ReRir::ReplaceService(network);
        auto answerAndWatch = [&] {
            Run();
            size_t shows = network->shows.size();
            Press(each.button);
            Run();
            EXPECT_FALSE(View());
            if (network->shows.size() == shows) return;
            int show = network->shows.back();
            each.isRewarded ? network->Helper().OnAdRewarded(show)
                            : network->Helper().OnAdClosed(show, false);
        };
        auto text = [](std::optional<bool> answer) { return !answer ? "none" : *answer ? "yes" : "no"; };
        auto heard = Make<Heard>();

        ReRir::ShowRewardVideoWithPopup("text", "test", {heard.Get(), [&] { heard->text += "reward "; }});
        answerAndWatch();
        EXPECT_EQ(heard->text, each.reward);

        heard->text.clear();
        auto answer = ReRir::ShowRewardVideoWithPopupNew("text", "test", heard->Listen(""));
        answerAndWatch();
        EXPECT_EQ(text(answer.Result()), each.answer);
        EXPECT_EQ(heard->text, each.outcome);

        answer = ReRir::ShowRewardVideoWithPopupNew("text", "test");
        answerAndWatch();
        EXPECT_EQ(text(answer.Result()), each.awaited);
    }
}

TEST_F(VideoOffers, CloseTheScreenBehindThem) {
    auto network = Make<Network>();
    ReRir::ReplaceService(network);
    auto heard = Make<Heard>();
    PopupManager::Show("ModalDialogGeneric1Button");
    Run();
    ReRir::ShowRewardVideoWithPopup("text", "test", {}, {.modalName = "ModalDialogGeneric1Button"});
    Run();
    Press("Yes");
    Run();
    EXPECT_FALSE(View());
    // Those who wait for a video go on when another one replaces it.
    auto answer = ReRir::ShowRewardVideoWithPopupNew("text", "test");
    Run();
    Press("Yes");
    ReRir::ShowRewardVideoWithPopupNew("text", "test", heard->Listen("a")).Forget();
    Run();
    Press("Yes");
    EXPECT_EQ(answer.Result(), false);
    ReRir::ShowRewardedVideo("test", heard->Listen("b"));
    EXPECT_EQ(heard->text, "a- ");
}

TEST_F(VideoOffers, PlayNothingOnceTheyAreOfNoUse) {
    auto network = Make<Network>();
    ReRir::ReplaceService(network);
    auto heard = Make<Heard>();
    for (bool isOfUse : {false, true}) {
        ReRir::ShowRewardVideoWithPopup("text", "test", {heard.Get(), [] {}},
                                        {.isOfUse = {heard.Get(), [=] { return isOfUse; }}});
        Run();
        Press("Yes");
        Run();
        EXPECT_EQ(!network->shows.empty(), isOfUse);
    }
}

TEST_F(VideoOffers, HaveASettingToSkipThemForAPrice) {
    PopupManager::Show("ModalSkipFilms");
    Run();
    GameSettings& settings = GameSettings::S();
    for (bool isOn : {true, false}) {
        for (const char* toggle : {"Skip", "Quiet"})
            View()->Find(toggle)->GetComponent<UiToggle>()->OnUiClick();
        EXPECT_EQ(settings.SkipAdsUseCopper, isOn);
        EXPECT_EQ(settings.DontShowSkipSuccess, isOn);
    }
}

TEST_F(VideoOffers, ExplainAMissingReward) {
    auto network = Make<Network>();
    ReRir::ReplaceService(network);
    for (bool isRewarded : {true, false}) {
        ReRir::ShowRewardedVideo("test", {});
        AdEventData show;
        show.ID = network->shows.back();
        network->Fire(AdEvent::REWARDED_DISMISSED, show);
        RunSeconds(1);
        if (isRewarded) network->Fire(AdEvent::REWARDED_REWARD_RECEIVED, show);
        RunSeconds(5);
        EXPECT_EQ(bool(View()), !isRewarded);
    }
}

TEST(NativeDialogAds, AskWhetherTheVideoWasWatched) {
    auto heard = Make<Heard>();
    for (Shared<NativeDialogAds> ads :
         {Make<NativeDialogAds>(), Shared<NativeDialogAds>(Make<TestInGameAds>())}) {
        ReRir::ReplaceService(ads);
        heard->text.clear();
        for (bool isWatched : {true, false}) {
            ReRir::ShowRewardedVideo("test", heard->Listen(""));
            EXPECT_TRUE(ReRir::IsPlayingRewardVideo());
            NativeDialog::Answer(isWatched);
            EXPECT_FALSE(ReRir::IsPlayingRewardVideo());
            RunSeconds(6);
        }
        EXPECT_EQ(heard->text, "+ - ");
    }
}

TEST(DummyAdAdapter, OneTimeListenersHearOnlyOneEvent) {
    auto ads = Make<DummyAdAdapter>();
    auto heard = Make<Heard>();
    auto listen = [&](const char* name) {
        return IAdvertising::Listener{heard.Get(),
                                      [&heard, name](AdEvent, const AdEventData&) { heard->text += name; }};
    };
    ads->AddListener(AdEvent::BANNER_SHOWN, listen("a"), false);
    ads->AddListener(AdEvent::BANNER_SHOWN, listen("b"), true);
    ads->ShowBanner();
    ads->ShowBanner();
    EXPECT_EQ(heard->text, "baa");
}

struct SkippedVideos : SignedIn {};

TEST_F(SkippedVideos, CostATicket) {
    auto network = Make<Network>();
    ReRir::ReplaceService(network);
    GameSettings::S().SkipAdsUseCopper = true;
    auto heard = Make<Heard>();
    auto skip = [&](double patience) {
        heard->text.clear();
        ReRir::ShowRewardedVideo("MakeOrbM", heard->Listen(""), patience);
        RunUntil([&] { return !heard->text.empty(); });
        RunSeconds(1);
        return heard->text;
    };
    ReRir::ShowRewardedVideo("MakeOrbM", heard->Listen(""));
    RunUntil([&] { return !network->shows.empty(); });
    ASSERT_EQ(network->shows.size(), 1u) << "players without copper watch a film";
    network->Helper().OnAdRewarded(network->shows[0]);
    EXPECT_EQ(heard->text, "+ ");
    server.GiveAssets("me", "COPPER", 9);
    EXPECT_EQ(skip(30), "+ ");
    int copper = Currencies::GetCurrencyAmount(CurrencyID::Copper);
    // A reward that comes too late is kept for the next one.
    EXPECT_EQ(skip(0), "- ");
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Copper), copper - 1);
    EXPECT_EQ(skip(30), "+ ");
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Copper), copper - 1);
    // So is one that comes after the player has left.
    heard->text.clear();
    ReRir::ShowRewardedVideo("MakeOrbM", heard->Listen(""));
    ++Game::S().SceneChangedTime;
    RunUntil([&] { return !heard->text.empty(); });
    EXPECT_EQ(heard->text, "- ");
    EXPECT_EQ(skip(30), "+ ");
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Copper), copper - 2);
    EXPECT_EQ(network->shows.size(), 1u);
}
