#include <gmock/gmock.h>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Places.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/features/EventCharger.h"
#include "events/features/UIFeatureChineseLong.h"
#include "events/features/UIFeatureSteamPunk.h"
#include "events/gacha/ZoGachaManager.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/Component_NGUI_EventBar.h"
#include "events/screens/Component_NGUI_ModalLiveEvent.h"
#include "events/screens/EventButton.h"
#include "events/screens/EventScreen.h"
#include "foundation/TimerService.h"
#include "fx/FloatingText.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "loot/views/Component_CurrencyBar.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/GuiManager.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "save/store/PersistencyService.h"
#include "tests/game/level/LevelLife.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace {
constexpr const char* k_level = "Level_Event_Toys";

struct EventScreens : LevelLife {
    void SetUp() override {
        LevelLife::SetUp();
        Boot<ITimerService, TimerService>();
        Boot<IPersistencyService, PersistencyService>();
        ZoServices::GetTimerService().MarkRemoteTimeClear();
    }
    template <class I, class T>
    static void Boot() {
        ServiceLocator::Instance().BootService(ServiceLocator::Of<I>(Make<T>()));
    }
    /// The only event, in seconds from now. Each of its five tiers takes ten points.
    static Shared<ZoEventDefinition> Announce(int64_t teaser, int64_t starts, int64_t ends) {
        int64_t now = ZoServices::GetTimerService().UtcNowStamp();
        ZoLiveEventResponse record{.ID = "toys", .Name = k_level};
        record.TeaserStartDateTimestamp = now + teaser;
        record.StartDateTimestamp = now + starts;
        record.EndDateTimestamp = now + ends;
        record.RewardData = LiveEventRewardRO{
            .Tiers = {
                {10, "Flower_1"}, {20, "Flower_2"}, {30, "Flower_3"}, {40, "Flower_4"}, {50, "Flower_5"}}};
        record.CustomParameters = ZoEventCustomData{.levelName = k_level, .dragonPowerThreshold = 0};
        auto event = Make<ZoEventDefinition>(record);
        ZoEventManager::S().events = {event};
        ZoEventManager::S().eventDefinition = event;
        ZoEventManager::S().userEventData = {{.m_eventId = "toys", .m_eventName = k_level}};
        ZoEventManager::S().GameEventFetchStatus = EventFetchStatus::Success;
        return event;
    }
    static void Wait(double seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) RunFrame(false);
    }
    static void GoToWorldMap() {
        Game::Request_LoadWorldMap();
        for (int i = 0; i < 3000 && !Game::InWorld(); ++i) RunFrame(false);
    }
    static std::string OpenPopup() {
        auto transition = PopupManager::GetCurrentTransition();
        return transition && transition->IsShowing() ? PopupManager::GetCurrentDefinition()->PrefabName : "";
    }
    static std::string TextOf(const Ref<Node>& part, const char* path) {
        return part->Find(path)->GetComponent<UiLabel>()->Text();
    }
    static std::string PictureOf(const Ref<Node>& part, const char* path) {
        return part->Find(path)->GetComponent<UiSprite>()->GetSprite()->Name();
    }
    static Ref<Node> Open(Shared<ModalDialogDefinition> dialog) {
        PopupManager::Show(dialog);
        Wait(1);
        return PopupManager::GetCurrentTransition()->GetNode();
    }
    static Ref<Node> Open(const char* prefabName) { return Open(ModalDialogDefinition::Create(prefabName)); }
};
}  // namespace

TEST_F(EventScreens, TheBarStopsForEachReward) {
    Play();
    auto event = Announce(-20, -10, 9000);
    Ref<Component_NGUI_EventBar> bar = EventScreen::Instance()->EventProgressBar;
    bar->GetNode()->SetActive(true);
    bar->SetEventCurrencyIcon(*event);
    bar->ShowProgress(*event->GetEventProgress(25));
    int& points = ZoEventManager::S().userEventData[0].m_eventProgress;
    std::string rewards;
    for (int gained : {33, 38, 42}) {  // each while the bar is still moving, or stopping for a reward
        points = gained;
        bar->ShowIncrease();
        Wait(0.2);
    }
    for (int i = 0; i < 4; ++i) {
        Wait(1);
        if (OpenPopup().empty()) break;
        auto dialog = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
        rewards += dialog->FocalObject + " ";
        dialog->TryClosePanel();
    }
    EXPECT_EQ(rewards, "Flower_3 Flower_4 ");
    EXPECT_EQ(TextOf(bar->GetNode(), "Amount"), "2/10");
}

TEST_F(EventScreens, AnEventBringsItsOwnPictures) {
    Play();
    auto record = Announce(-20, -10, 9000)->Record();
    ZoEventCustomData& data = *record.CustomParameters;
    data.eventAtlasName = "shells";
    data.eventResourceId = "Event_Ticket_1";
    data.eventResourceIconSpriteName = "shell_2";
    data.eventTimedOfferIconSpriteName = "shell_5";
    data.offerItems = {{.PrefabName = "EventCurrency"}};
    record.GachaData.emplace();
    for (const char* level : ZoGachaManager::k_keys)
        record.GachaData->GachaTierMap.Set(level, {.PrefabName = "Event_Vault_1"});
    ZoEventManager::S().events = {Make<ZoEventDefinition>(record)};
    Go(k_level);
    Wait(1.5);
    Ref<Node> bar = EventScreen::Instance()->EventProgressBar->GetNode();
    EXPECT_EQ(PictureOf(bar, "Icon"), "shells/shell_2");
    EXPECT_EQ(PictureOf(bar->Parent()->Parent(), "Right/Ways/OfferPile/Pages/EventOffer/Icon"),
              "shells/shell_5");
    EXPECT_EQ(PictureOf(Open("ModalTimedOffer")->Find("Things")->Child(0), "Thing"), "shells/shell_2");
    EXPECT_EQ(PictureOf(Open("EventBonusShop"), "Purse/Points/Icon"), "shells/shell_2");
    EXPECT_EQ(PictureOf(Open("ModalGachaShop")->Find("Tickets/Cells")->Child(2), "Points/Icon"),
              "shells/shell_2");
    ZoEventManager::S().ClickedEventDefinition = ZoEventManager::S().eventDefinition;
    EXPECT_EQ(PictureOf(Open("ModalDialog_LiveEvent"), "Points/Icon"), "shells/shell_2");
}

TEST_F(EventScreens, OnAFullBoardAVaultWaitsInABubble) {
    Play();
    auto record = Announce(-20, -10, 9000)->Record();
    record.GachaData.emplace();
    record.GachaData->GachaTierMap.Set("small", {.PrefabName = "Event_Vault_1"});  // only its own tap's loot
    ZoEventManager::S().events = {Make<ZoEventDefinition>(record)};
    Go(k_level);
    while (DrawnObject::CreateInFreeCell("Flower_1", {.allowLootOrb = false})) {
    }
    ZoGachaManager::TryPurchaseGacha(GachaLevel::Small).Forget();
    EXPECT_EQ(CountInBubbles("Event_Vault_1"), 1);
}

TEST_F(EventScreens, TheLastRewardReachedInAnOldSaveIsGivenOnce) {
    Play();
    for (int points : {49, 50, 51})
        ZoEventManager::S().userEventData.push_back({.m_eventProgress = points,
                                                     .m_rewardIds = {"Flower_4", "Flower_5"},
                                                     .m_rewardProgressThresholds = {40, 50}});
    for (int starts = 0; starts < 2; ++starts) ZoEventManager::GiveMissedRewards();
    std::vector<std::string> given;
    for (const SaveData_DrawnObject& object : SaveLoad::LoadBringHomeData().m_drawnObjectsData)
        given.push_back(object.m_prefabName);
    EXPECT_THAT(given, testing::ElementsAre("Flower_5"));
}

TEST_F(EventScreens, ARewardIsSavedTogetherWithItsPoints) {
    Play();
    Announce(-20, -10, 9000);
    Go(k_level);
    int tiers = 0;
    for (int frame = 0; frame < 300; ++frame) {
        if (frame % 10 == 0) ZoEventManager::RecieveEventCurrency(2, {});
        RunFrame(false);
        auto rows = RowsOf(DatabasePath());
        auto player = Read<SaveData_PlayerData>("_playerData", rows);
        if (player->eventsData.empty()) continue;
        tiers = player->eventsData[0].m_eventProgress / 10;
        ASSERT_EQ(Read<SaveData_BringHome>("_BringHome", rows).value_or(SaveData_BringHome()).Count(), tiers)
            << "in frame " << frame;
    }
    EXPECT_EQ(tiers, 5);
}

TEST_F(EventScreens, TheDialogShowsTheStepAndTheChosenReward) {
    Play();
    ZoEventManager::S().ClickedEventDefinition = Announce(-20, -10, 9000);
    ZoEventManager::S().userEventData[0].m_eventProgress = 12;
    Ref<Node> dialog = Open("ModalDialog_LiveEvent"), track = dialog->Find("Track");
    EXPECT_EQ(TextOf(dialog, "Points/Amount"), "2/10");
    const auto& discs = track->GetComponent<RewardTrack>()->GetDiscs();
    auto isPointedAt = [&](int reward) {
        return std::abs(track->Find("Arrow")->Position().x - discs[reward]->GetNode()->Position().x) < 0.1f;
    };
    EXPECT_TRUE(isPointedAt(1));
    discs[3]->OnClick();
    EXPECT_TRUE(isPointedAt(3));
    PopupManager::GetCurrentDefinition()->TryClosePanel();
    Wait(1);

    ZoEventManager::S().userEventData[0].m_eventProgress = 51;
    dialog = Open("ModalDialog_LiveEvent");
    EXPECT_FALSE(dialog->Find("Track/Progress")->IsActiveInTree());
    EXPECT_FALSE(dialog->Find("Points")->IsActiveInTree());
    EXPECT_TRUE(dialog->Find("Track/Arrow")->IsActiveInTree()) << "the last reward is shown";
}

TEST_F(EventScreens, DevelopersCanSwitchOnFeaturesThatAnEventLacks) {
    GameDebugHelper::S().isDebugMode = SROptions::S().Event_Steam = true;
    Places::AddOverlay("build/tour");
    Play();
    Announce(-20, -10, 9000);
    Go(k_level);
    Wait(1.5);
    EXPECT_TRUE(UI_FeatureController::Find<UIFeatureSteamPunk>("SteamPunk"));
    EXPECT_THAT(ZoEventManager::S().eventDefinition->zoEventCustomData().UIFeaturesEnabled,
                testing::ElementsAre("EventShop"));
    Ref<Node> strip = UI_FeatureController::Instance()->GetNode();
    Ref<Node> tag = AddChild(strip, FindTemplate("Shown_Kettles"));  // with a label that only shows numbers
    tag->SetActive(true);
    Wait(0.1);
    EXPECT_EQ(TextOf(tag, "Lines/First"), "0/10");
}

namespace {
struct CountingFeature : ILevelFeature {
    void Init(const ZoEventCustomData& event, const LevelData&) override { level = event.levelName; }
    void UpdateWithoutScale(float) override { ++begun; }
    void EndFrame() override { EXPECT_EQ(++ended, begun); }
    static void Describe(Fields<CountingFeature>&) {}
    std::string level;
    int begun = 0, ended = 0;
};
}  // namespace

TEST_F(EventScreens, FeaturesRunWithTheLevelAndSurviveBadSettings) {
    Play();
    auto record = Announce(-20, -10, 9000)->Record();
    record.CustomParameters->UILevelFeaturesConfig.Set("ChineseLong", "{broken");
    ZoEventManager::S().events = {Make<ZoEventDefinition>(record)};
    Go(k_level);
    Ref<UI_FeatureController> strip = UI_FeatureController::Instance();
    auto feature = strip->GetNode()->AddComponent<CountingFeature>();
    Wait(1);
    EXPECT_EQ(feature->level, k_level);
    EXPECT_GE(feature->ended, 59);
    strip->Find<UIFeatureChineseLong>("ChineseLong")->ShowDialog();
    Wait(1);
    auto beasts = PopupManager::GetCurrentDefinition().As<ChineseLongDialogDefinition>()->data;
    EXPECT_NEAR(beasts->GetTimerV1(), 600, 5);  // as the widget's template says
}

TEST_F(EventScreens, ChargersCanHaveDialogsOfTheirOwn) {
    Places::AddOverlay("build/tour");
    Play();
    using Charger = EventChargerDefinition;
    for (auto size : {Charger::Size::Small, Charger::Size::Medium, Charger::Size::Steam}) {
        Open(Make<Charger>(Put("Event_Charger"), size));
        EXPECT_EQ(OpenPopup(), "ModalDialog_Charger " + std::to_string(int(size)));
    }
}

TEST_F(EventScreens, PointsFlyToTheBar) {
    Play();
    Announce(-20, -10, 9000);
    Go(k_level);
    Wait(1.5);
    Ref<DrawnObject> ticket = Put("Event_Ticket_5");
    Wait(1);
    ticket->Tapped();
    Ref<FloatingText> text = FindComponents<FloatingText>().Last();
    Wait(2.45);
    Vector2 goal = GuiManager::GetWorldPositionOfGUI(EventScreen::Instance()->EventProgressBar->GetNode());
    EXPECT_LT((Vector2(text->GetNode()->Position()) - goal).Length(), 0.2f);
    EXPECT_FALSE(ticket);
}

TEST_F(EventScreens, ChalicesStayHiddenInAnEventThatThePlayerCantPlay) {
    Play();
    Announce(-20, -10, 9000)->CustomDataToChange().dragonPowerThreshold = 50;
    Go(k_level);
    Wait(2);
    Ref<Component_CurrencyBar> chalices = InLevel_UIEventHandler::Instance()->Bar_Energy;
    EXPECT_TRUE(chalices->GetNode()->IsActiveSelf());
    chalices->GetNode()->SetActive(false);  // as a victory does
    Wait(2);
    EXPECT_FALSE(chalices->GetNode()->IsActiveSelf());
}

TEST_F(EventScreens, NewDragonPowerIsReportedOnlyInALoadedCamp) {
    Play();
    static int heard = 0;
    GameEventDragonPowerChanged::Listen([](int, int) { ++heard; });
    auto hearDragonAt = [](const char* level) {
        Go(level);
        heard = 0;
        Put("Dragon_Crimson_1_Root");
        Wait(0.1);
        return heard;
    };
    EXPECT_EQ(hearDragonAt(k_level), 0);
    EXPECT_EQ(hearDragonAt("Level_Home"), 1);
    Go(k_level);
    heard = 0;
    Go("Level_Home");  // where it is again
    EXPECT_EQ(heard, 0);
}

TEST_F(EventScreens, TheButtonAppearsForAnnouncedAndRunningEvents) {
    Play();
    auto button = FindTemplate("EventButton")->Create()->GetComponent<EventButton>();
    struct {
        int teaser, starts, ends, power;
        bool isTimeKnown, isShown;
    } cases[] = {{10, 20, 30, 4, true, false},   {-10, 20, 30, 4, true, true},
                 {-20, -10, 30, 4, true, true},  {-30, -20, -10, 4, true, false},
                 {-20, -10, 30, 3, true, false}, {-20, -10, 30, 4, false, false}};
    ITimerService& clock = ZoServices::GetTimerService();
    for (const auto& each : cases) {
        clock.MarkRemoteTimeClear();
        Announce(each.teaser, each.starts, each.ends);
        DrawnObject::Here().TotalDragonPower = each.power;
        if (!each.isTimeKnown) clock.MarkRemoteTimeDirty();
        button->SetEventName(k_level);
        EXPECT_EQ(button->GetNode()->IsActiveSelf(), each.isShown) << each.starts << " " << each.power;
    }
}

TEST_F(EventScreens, WhenTheEventEndsThePlayerIsToldAndLeavesItsLevel) {
    Play();
    Announce(-20, -10, 9000);
    Go(k_level);
    Wait(1.5);
    Ref<InLevel_UIEventHandler> screen = InLevel_UIEventHandler::Instance();
    EXPECT_TRUE(screen->IsInEvent());
    EXPECT_TRUE(EventScreen::Instance()->CountdownClock->IsActiveInTree());
    ZoEventManager::S().eventDefinition->EndNow();
    // A new list contains this level's next event.
    auto next = ZoEventManager::S().eventDefinition->Record();
    next.ID = "toys, a week later";
    next.EndDateTimestamp += 9000;
    ZoEventManager::S().events = {Make<ZoEventDefinition>(next)};
    ZoEventManager::OnEnterEvent(k_level);
    Wait(2);
    ASSERT_EQ(OpenPopup(), "ModalDialogGeneric1Button");
    PopupManager::GetCurrentDefinition()->TryClosePanel();
    for (int i = 0; i < 3000 && !Game::InWorld(); ++i) RunFrame(false);
    EXPECT_TRUE(Game::InWorld());
}

TEST_F(EventScreens, TheWorldMapAlsoAnnouncesARunningEvent) {
    Play();
    Announce(-20, -10, 9000);
    DrawnObject::Here().TotalDragonPower = 4;
    WorldMap_UIEventHandler::S().needShowRate = true;
    GoToWorldMap();
    Wait(30);  // once nothing new has come for a while
    EXPECT_FALSE(WorldMap_UIEventHandler::S().needShowRate);
    EXPECT_EQ(OpenPopup(), "ModalDialog_LiveEvent");
}

TEST_F(EventScreens, AnUpcomingEventIsAnnouncedOnce) {
    Play();
    auto event = Announce(-10, 900, 9000);
    DrawnObject::Here().TotalDragonPower = 4;
    EXPECT_FALSE(ZoEventManager::ShouldShowEventTeaser()) << "its picture isn't loaded yet";
    EXPECT_FALSE(ZoEventManager::AreAnyEventsUnderway());
    ZoEventManager::AddLevelToStartedList(*event);
    ZoEventManager::S().userEventData[0].m_timeOfEventEnd = event->Record().EndDateTimestamp;
    EXPECT_TRUE(ZoEventManager::AreAnyEventsUnderway());
    event->teaserTexture = Make<Texture>(Image(4, 4));
    GoToWorldMap();
    Wait(30);
    EXPECT_EQ(OpenPopup(), "ModalEventEntry");
    EXPECT_FALSE(ZoEventManager::ShouldShowEventTeaser());
}

TEST_F(EventScreens, HealingEnoughLandOpensTheShops) {
    Play();
    auto record = Announce(-20, -10, 9000)->Record();
    record.CustomParameters->UIFeaturesEnabled = {"EventShop"};
    record.CustomParameters->shopUnlockThreshold = 57;  // this many cells are alive at the start
    ZoEventManager::S().events = {Make<ZoEventDefinition>(record)};
    Go(k_level);
    ASSERT_EQ(Board::Instance()->GetHealedCellCount(), 57);
    auto ways = EventScreen::Instance()->EventProgressBar->GetNode()->Parent()->Parent()->Find("Right/Ways");
    // Players with stars find rare nests in the camp's shop.
    Current().Data.ShopTags = {"camp"};
    LevelDataManager::S().TotalHomeStarsEarned = 30;
    Currencies::UpdateShopPips();
    for (bool isOpen : {false, true}) {
        if (isOpen) Board::Instance()->DeadCells[0]->TryInstantHeal();
        Wait(1.5);
        for (const char* shop : {"EventShop", "Shop"})
            EXPECT_EQ(ways->Find(shop)->IsActiveSelf(), isOpen) << shop;
    }
    record.CustomParameters->shopUnlockThreshold = 90;  // in a new list
    ZoEventManager::S().events = {Make<ZoEventDefinition>(record)};
    ZoEventManager::OnEnterEvent(k_level);
    Wait(2.5);
    EXPECT_FALSE(ways->Find("Shop")->IsActiveSelf());
}

TEST_F(EventScreens, AnUploadToTheCloudDeletesTheBoardsOfPastEvents) {
    Play();
    Announce(-20, -10, 9000);
    ZoEventManager::S().userEventData[0].m_timeOfEventEnd = ZoServices::Now() + 9000;
    Go(k_level);
    Go("Level_Home");
    for (bool isOver : {false, true}) {
        if (isOver) ZoEventManager::EndNow();
        auto upload = ZoCloudSaveManager::Upload("");
        Wait(1);
        EXPECT_EQ(ZoSaveLoad::HasGameData(k_level), !isOver);
        EXPECT_TRUE(ZoSaveLoad::HasGameData("Level_Home"));
    }
}
