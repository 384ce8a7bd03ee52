#include "ads/Component_NGUI_VideoFailed.h"
#include "ads/Component_NGUI_WatchVideoAds.h"
#include "ads/DummyAdAdapter.h"
#include "ads/HUD_Button_Ad.h"
#include "ads/HalyardAds.h"
#include "ads/PellanorAds.h"
#include "ads/ReRir.h"
#include "ads/VideoHelper.h"
#include "ads/ZoPlayer.h"
#include "core/app/SROptions.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/platform/NativeSdk.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "loot/Currencies.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/InnerMetrics.h"
#include "save/store/PersistencyService.h"
#include "tests/RunUntil.h"
#include "tests/game/ui/UiTesting.h"
#include "ui/HUDButtonSpotManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace {
struct Heard : Object {
    std::string text;
    IAdvertising::Listener Listen() {
        return {this, [this](AdEvent event, const AdEventData& data) {
                    text += EnumText(event) + std::to_string(data.ID) + " ";
                }};
    }
};
}  // namespace

TEST(HalyardAds, EachAnswerOfTheDeviceHasItsOutcome) {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    NativeSdk::Switch("ads", "silent");  // the test answers
    auto ads = Make<HalyardAds>();
    ReRir::ReplaceService(ads);
    auto heard = Make<Heard>();
    ReRir::OnRewardedVideoLoaded().Add({heard.Get(), [&] { heard->text += "loaded "; }});
    using enum HalyardAds::Result;
    for (auto [answer, outcome] : {std::pair(Loaded, "loaded "),
                                   {Rewarded, "rewarded "},
                                   {Closed, "failed "},
                                   {Failed, "failed "},
                                   {NotReady, "failed "}}) {
        heard->text.clear();
        ReRir::ShowRewardedVideo("test", {heard.Get(), [&](bool isRewarded) {
                                              heard->text += isRewarded ? "rewarded " : "failed ";
                                          }});
        ads->OnAdsResult(answer);
        EXPECT_EQ(ads->IsRewardedVideoPlaying(), answer == Loaded);
        for (int i = 0; i < 60 * 6; ++i) RunFrame();
        EXPECT_EQ(heard->text, outcome) << EnumText(answer);
    }

    // If the network is silent, the game goes on without it, and the reward may still come.
    heard->text.clear();
    ReRir::ShowRewardedVideo("test", {heard.Get(), [&](bool) { heard->text += "late"; }});
    for (int i = 0; i < 60 * 110; ++i) RunFrame();
    EXPECT_TRUE(ReRir::IsPlayingRewardVideo());
    for (int i = 0; i < 60 * 11; ++i) RunFrame();
    EXPECT_FALSE(ReRir::IsPlayingRewardVideo());
    ads->OnAdsResult(Rewarded);
    RunFrame();
    EXPECT_EQ(heard->text, "late");
}

TEST(DummyAndroidAdAdapter, ReportsItsEventsImmediately) {
    auto ads = Make<DummyAndroidAdAdapter>();
    auto heard = Make<Heard>();
    for (AdEvent event :
         {AdEvent::REWARDED_SHOWN, AdEvent::REWARDED_DISMISSED, AdEvent::REWARDED_REWARD_RECEIVED,
          AdEvent::INTERSTITIAL_SHOWN, AdEvent::INTERSTITIAL_DISMISSED, AdEvent::BANNER_DISMISSED})
        ads->AddListener(event, heard->Listen(), false);
    ads->ShowRewardedVideo("", true, 7);
    ads->ShowInterstitial("", true);
    ads->HideBanner();
    EXPECT_EQ(heard->text,
              "REWARDED_SHOWN7 REWARDED_DISMISSED7 REWARDED_REWARD_RECEIVED7 INTERSTITIAL_SHOWN0 "
              "INTERSTITIAL_DISMISSED0 BANNER_DISMISSED0 ");
}

struct HouseFilms : GameScreen {};

TEST_F(HouseFilms, GiveNoRewardWithoutAListener) {
    auto heard = Make<Heard>();
    auto helper = Make<AdRewardHelper>(AdRewardHelper::RewardAction{heard->Listen()}, 5);
    auto ads = Make<PellanorAds>();
    ads->SetRewardHelper(helper);
    ads->Start();
    ASSERT_TRUE(RunUntil([&] { return ads->CanShowRewardedVideo(""); }));
    auto watch = [&](int show) {
        helper->SetCurrentIndex(show);
        helper->OnAdShow(show);
        ads->ShowRewardedVideo("", true, show);
        Run(2);
        EXPECT_TRUE(ads->IsRewardedVideoPlaying());
        VideoHelper::Ins()->Close(false);
        EXPECT_FALSE(ads->IsRewardedVideoPlaying());
    };
    LogCapture log;
    watch(1);
    EXPECT_TRUE(log.Has("没有找到视频奖励回调函数"));
    EXPECT_EQ(heard->text, "");
    ads->AddListener(AdEvent::REWARDED_REWARD_RECEIVED, heard->Listen(), false);
    watch(2);
    EXPECT_EQ(heard->text, "REWARDED_REWARD_RECEIVED2 ");
    ads->Destroy();
}

TEST(PellanorAds, LogsWhatItDoesNotSupport) {
    GameDebugHelper::S().isDebugMode = true;
    auto ads = Make<PellanorAds>();
    struct Case {
        void (*ask)(IAdvertising&);
        const char* answer;
    };
    const char *noBanner = "暂未集成banner广告", *noInterstitial = "暂未集成插屏广告";
    for (const Case& each :
         {Case{[](IAdvertising& ads) { ads.ShowBanner(); }, noBanner},
          Case{[](IAdvertising& ads) { ads.HideBanner(); }, noBanner},
          Case{[](IAdvertising& ads) { ads.SetBannerPosition(BannerPosition::Centered); }, noBanner},
          Case{[](IAdvertising& ads) { ads.ShowInterstitial("", true); }, noInterstitial},
          Case{[](IAdvertising& ads) { ads.PrepareInterstitial(""); }, noInterstitial},
          Case{[](IAdvertising& ads) { ads.IsInterstitialLoaded(""); }, noInterstitial},
          Case{[](IAdvertising& ads) { ads.ShowInsertAds(1); }, "暂未支持插屏广告"}}) {
        LogCapture log;
        each.ask(*ads);
        EXPECT_EQ(log.Text(), std::string("Info: [PellanorADS]:") + each.answer + "\n");
    }
}

TEST_F(HouseFilms, HaveAButtonOverTheirObjectAndExplainAFailure) {
    Ref<Node> flower = Node::Create("Flower");
    flower->SetPosition({1, 2, 3});
    Ref<Node> button = Node::Create("Button");
    auto follower = button->AddComponent<Component_NGUI_WatchVideoAds>();
    Run(1);
    EXPECT_EQ(button->LocalScale().x, 1) << "there is nothing to follow";
    follower->SetTarget({0, 1, 0}, flower);
    Run(1);
    EXPECT_EQ(button->Position(), Vector3(1, 3, 3));
    EXPECT_EQ(button->LocalScale().x, 0.006f);

    Files::Write(Places::Data() + "/Excuse.node",
                 R"({"name": "Excuse", "UiWidget": {}, "Component_NGUI_UITransition": {},
                     "Component_NGUI_VideoFailed": {"m_transitioner": "."}})");
    Places::AddOverlay(Places::Data());
    Ref<Node> excuse = FindTemplate("Excuse")->Create(screen);
    auto heard = Make<Heard>();
    auto failed = excuse->GetComponent<Component_NGUI_VideoFailed>();
    failed->Show({heard.Get(), [&] { heard->text += "read "; }});
    Run();
    EXPECT_TRUE(excuse->GetComponent<Component_NGUI_UITransition>()->IsShowing());
    failed->OnOkay();
    failed->OnOkay();
    Run();
    EXPECT_EQ(heard->text, "read ");
    EXPECT_FALSE(excuse->GetComponent<Component_NGUI_UITransition>()->IsShowing());
}

TEST_F(HouseFilms, MayBringAnEgg) {
    Localization::Initialize();
    Localization::SetLanguageCode("en");
    Await(MatchObjectDefinition::LoadMatchObjectDefs(2000));
    DestroyNow(screen);
    screen = FindTemplate("Level_HUD")->Create();
    Ref<Node> button = HUD_Button_Ad::AdButtonObj();
    ASSERT_TRUE(button);
    HUDButtonSpotManager::UpdateButtonVisibility();
    EXPECT_FALSE(button->IsActiveSelf()) << "players aren't offered any yet";

    button->SetActive(true);
    Run();
    std::string egg =
        button->GetComponentInChildren<Component_NGUI_DrawnObjectIcon>()->PrefabNameOfDrawnObject();
    EXPECT_TRUE(egg.starts_with("Dragon_") && egg.ends_with("_0")) << egg;
    InnerMetrics::S().TimeStamp_MostRecentAdDialog = {};
    button->GetComponent<UiButton>()->Click();
    Run();
    EXPECT_EQ(InnerMetrics::S().TimeStamp_MostRecentAdDialog.m_timestamp, TimeStamp().Seconds());
    ASSERT_TRUE(View());
    EXPECT_EQ(View()->Find("Yes/Label")->GetComponent<UiLabel>()->Text(), "Watch for an\u00a0egg");
    Press("Yes");
    EXPECT_FALSE(View());
    EXPECT_FALSE(AdManager::Ready());
}

TEST(Chalices, FromFilmsAreCounted) {
    Currencies::Init();
    int cap = Currencies::GetCurrencyCap(CurrencyID::Energy);
    EXPECT_TRUE(WorldMap_UIEventHandler::IsChaliceUnderThreshold(cap - 1));
    EXPECT_FALSE(WorldMap_UIEventHandler::IsChaliceUnderThreshold(cap));
    ZoPlayer::S().IncrementRvChaliceCount();
    EXPECT_EQ(ZoPlayer::S().rvChaliceWatchCount, 1);
    ZoPlayer::S().ForceResetChaliceCount();
    EXPECT_EQ(ZoPlayer::S().rvChaliceWatchCount, 0);
}
