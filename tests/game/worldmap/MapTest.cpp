#include "board/camera/CameraManager.h"
#include "core/app/SROptions.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/MotionSensors.h"
#include "engine/templates/Template.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiEvents.h"
#include "foundation/TimerService.h"
#include "fx/motion/GameObjectTouchScale.h"
#include "level/ConfigMgr.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "level/Register.h"
#include "level/challenge/ChallengeLevelData.h"
#include "localserver/LocalServer.h"
#include "loot/Currencies.h"
#include "loot/VictoryChestManager.h"
#include "loot/views/Component_CurrencyBar.h"
#include "save/cloud/Modal_CloudSaveSettings.h"
#include "save/records/PlayerRecord.h"
#include "server/client/GameServer.h"
#include "tests/game/level/LevelLife.h"
#include "tests/game/ui/UiTesting.h"
#include "worldmap/Component_MapStarSet.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/EventWorldMapMgr.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/MapLocationViewMgr.h"
#include "worldmap/MapScenery.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"
#include "worldmap/tips/CinematicsData.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
struct WorldMap : LevelLife {
    static void Run(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) RunFrame();
    }
    static void OpenMap(const std::string& world = Game::LegacyWorldName) {
        // The winter map is open every day.
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        GameServer::Inside()->AddFault(
            {.route = "/mvc/version/CheckWorldMapEvent", .status = 200, .body = "XMas:1:99999999999|"});
        Await(EventWorldMapMgr::RequestEventInfo());
        GameSettings::S().worldMapName = world;
        Game::Request_LoadWorldMap();
        std::string scene = world == Game::LegacyWorldName ? "Scene_WorldMap" : "Scene_WorldMap" + world;
        for (int frame = 0; frame < 600 && Scenes::Active() != scene; ++frame) RunFrame();
        ASSERT_EQ(Scenes::Active(), scene);
        Run(0.5f);
    }
    static Ref<Component_NGUI_LevelInfoPanel> Panel(const std::string& level) {
        auto panel = WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript;
        panel->ShowForLevel(level, 0);
        return panel;
    }
    static bool IsSeen(const Ref<Component_NGUI_LevelInfoPanel>& panel, const char* part) {
        return panel->GetNode()->Find(part)->IsActiveInTree();
    }
};
constexpr const char *k_place = "Level_Grasslands_5", *k_challenge = "Level_Grasslands_5_Challenge1";
}  // namespace

TEST_F(WorldMap, OffersToChangeThePictureQuality) {
    PlayedGame::Play();
    OpenMap();
    WorldMap_UIEventHandler::Instance()->ResolutionButtonClicked();
    Run(0.5f);
    EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "ModalDialogResolutionChange");
}

TEST_F(WorldMap, DevelopersCanShowTheMarkerOfTheTestLevel) {
    AddLevelOptions();
    PlayedGame::Play();
    for (const char* world : {Game::LegacyWorldName, EventWorldMapMgr::EVENT_XMAS}) {
        OpenMap(world);
        Ref<Node> marker = FindNode("Markers")->Find("Level_TestMap");
        EXPECT_FALSE(marker->IsActiveSelf()) << world;
        DeveloperPanel::Use("ShowTestLevel");
        ASSERT_TRUE(marker->IsActiveInTree()) << world;
        marker->GetComponent<UiButton>()->Click();
        EXPECT_TRUE(WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->IsShowingFor("Level_1"));
    }
}

TEST_F(WorldMap, ItsWavesFollowThePointerTheFarOnesLeast) {
    PlayedGame::Play();
    for (const char* world : {Game::LegacyWorldName, EventWorldMapMgr::EVENT_XMAS}) {
        MotionSensors::Get().Tilt({});
        OpenMap(world);
        auto place = [](const char* wave) { return FindNode("Waves")->Find(wave)->LocalPosition(); };
        Vector3 far = place("Far"), middle = place("Middle"), near = place("Near");
        Run(1);
        EXPECT_EQ(place("Near"), near) << "it doesn't move while the pointer is still";
        MotionSensors::Get().Tilt({0.3f, -0.3f});
        Run(0.5f);
        EXPECT_GT(place("Far").x, far.x + 0.01f) << world;
        EXPECT_GT(place("Middle").x - middle.x, place("Far").x - far.x);
        EXPECT_GT(place("Near").x - near.x, place("Middle").x - middle.x);
        EXPECT_LT(place("Near").y, near.y);
    }
}

TEST_F(WorldMap, ChalicesRefillWhileTheMapIsOpen) {
    PlayedGame::Play();
    for (const char* world : {Game::LegacyWorldName, EventWorldMapMgr::EVENT_XMAS}) {
        OpenMap(world);
        Currencies::SetCurrencyAmount(CurrencyID::Energy, 2);
        Currencies::S().s_nextEnergyTime.emplace(2);
        Run(1);
        EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Energy), 2) << world;
        Run(3);
        EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Energy), 3) << world;
    }
}

TEST_F(WorldMap, EachWorldRemembersWhereThePlayerWas) {
    PlayedGame::Play();
    WorldMapManager::Instance()->mostRecentLevelId = "Level_Start_1";
    OpenMap(EventWorldMapMgr::EVENT_XMAS);
    EXPECT_EQ(WorldMapManager::Instance()->mostRecentLevelId, "");
    OpenMap();
    EXPECT_EQ(WorldMapManager::Instance()->mostRecentLevelId, "Level_Start_1");
}

TEST_F(WorldMap, ARefillShowsSparksThereAsInTheCamp) {
    PlayedGame::Play();
    Currencies::SetCurrencyAmount(CurrencyID::Energy, 2);
    Ref<Node> icon = WorldMap_UIEventHandler::Instance()->Bar_Energy->Icon()->GetNode();
    int parts = icon->Children().Count();
    Currencies::ShowRefillEnergyDialog();
    Run(1);
    GameScreen::Press("Buttons/Orange");
    EXPECT_GT(icon->Children().Count(), parts);
}

TEST_F(WorldMap, TheCloudButtonReportsAMissingConnection) {
    PlayedGame::Play();
    auto button = FindComponent<HUD_Button_CloudSettings>()->GetComponent<UiButton>();
    SROptions::InitServerTest();
    SROptions::SetUnreachableServer(true);
    button->Click();
    Run(1);
    EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "ModalDialogGeneric1Button");
}

TEST_F(WorldMap, AChestWithoutAFreePlaceIsHalfTransparent) {
    PlayedGame::Play();
    for (const char* level : {"Level_Start_4", "Level_Grasslands_3"})
        NecessaryLevelData::Of(level).Stats.m_timesWon = 1;
    for (int chests = 0; chests <= VictoryChestManager::chestCount; ++chests) {
        auto panel = Panel("Level_Grasslands_4");
        Run(0.5f);  // it fades in
        ASSERT_TRUE(IsSeen(panel, "More/Chest"));
        bool isRoom = chests < VictoryChestManager::chestCount;
        EXPECT_EQ(UiWidget::AlphaAt(panel->GetNode()->Find("More/Chest/Object/Picture")), isRoom ? 1 : 0.5f);
        VictoryChestManager::AddNewChestToInventory("Chest_Victory_1");
    }
    VictoryChestManager::CollectChest(0, false);
    EXPECT_EQ(UiWidget::AlphaAt(FindComponent<Component_NGUI_LevelInfoPanel>()->GetNode()->Find(
                  "More/Chest/Object/Picture")),
              1)
        << "immediately";
    EXPECT_FALSE(IsSeen(Panel("Level_Grasslands_4"), "Things/Right"));
    SROptions::S().VictoryChests = false;
    EXPECT_TRUE(IsSeen(Panel("Level_Grasslands_4"), "Things/Right")) << "a rare egg instead of chests";
    EXPECT_FALSE(IsSeen(Panel("Level_Grasslands_4"), "More/Chest"));
}

TEST_F(WorldMap, ALevelLeftOftenNeverCostsMoreChalicesThanTheCap) {
    Play();
    Currencies::S().EnergyAdditional = 3;
    int cap = Currencies::S().CurrencyCaps.Get(CurrencyID::Energy);
    for (int timesLeft : {2, 50}) {
        Go(k_challenge);
        Await(ZoSaveLoad::SavePlayedLevel());
        OpenMap();
        NecessaryLevelData::Of(k_challenge).Stats.m_timesExitedWithoutEnd = timesLeft;
        Currencies::SetCurrencyAmount(CurrencyID::Energy, cap + 3);
        int shown = Panel(k_challenge)->GetCost();
        EXPECT_EQ(shown == cap, timesLeft == 50);
        EXPECT_TRUE(WorldMapManager::TryEnterLevelAndChargeProperEnergyCost(k_challenge, {}));
        for (int frame = 0; frame < 3000 && Game::S().GameState != GameStateID::InLevel; ++frame) {
            EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Energy), cap + 3)
                << "the player hasn't arrived yet";
            RunFrame(false);
        }
        EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Energy), cap + 3 - shown);
    }
}

TEST_F(WorldMap, StartingOverIsPaidForInTheWriteThatDeletesTheLevel) {
    Play();
    Go(k_challenge);
    Await(ZoSaveLoad::SavePlayedLevel());
    OpenMap();
    int energy = Currencies::GetCurrencyAmount(CurrencyID::Energy);
    Panel(k_challenge)->ResetLevelSaveFile();
    Run(0.5f);
    Shared<ModalDialogDefinition> question = PopupManager::GetCurrentDefinition();
    question->Confirm();
    question->TryClosePanel();
    for (int frame = 0; frame < 600 && Saved(k_challenge) != ""; ++frame) RunFrame();
    EXPECT_EQ(Saved(k_challenge), "");
    EXPECT_EQ(Read<SaveData_PlayerData>("_playerData")->m_energy, energy - 1);
}

TEST_F(WorldMap, ChallengesAndTheirStagesCanBeSwitchedOff) {
    PlayedGame::Play();
    LocationLevels place{k_place, k_challenge};
    SROptions& options = SROptions::S();
    struct {
        bool areOn, haveStages;
        int won;
        bool isOffered;
    } cases[] = {{true, true, 2, true},
                 {true, true, 3, false},
                 {true, false, 0, true},
                 {true, false, 1, false},
                 {false, true, 0, false}};
    for (const auto& each : cases) {
        options.Challenges = each.areOn;
        options.ChallengeStages = each.haveStages;
        NecessaryLevelData::Of(k_challenge).Stats.m_timesWon = each.won;
        EXPECT_EQ(place.ActiveLevelID(), each.isOffered ? k_challenge : k_place) << each.won;
        EXPECT_EQ(place.ShouldActivateChildrenOnMap(), each.won > 0);
    }
    options.Challenges = true;
    options.ChallengeStages = false;
    NecessaryLevelData::Of(k_challenge).Stats.m_timesWon = 1;
    WorldMapManager::Instance()->MoveToLevel(k_place, true);
    Run(2);
    Ref<Node> view = MapLocationViewMgr::Instance()->GetNode()->Find(k_place);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Find("Trophy")->Children()[0]->Name(), "ChallengeTrophy_Complete(Clone)");
    NecessaryLevelData::Of(k_challenge).Stats.m_timesWon = 0;
    auto panel = Panel(k_challenge);
    EXPECT_TRUE(IsSeen(panel, "More/Once"));
    EXPECT_FALSE(IsSeen(panel, "Things/Left"));
    EXPECT_EQ(ChallengeLevelData::Of(*ConfigMgr::Instance()->GetLevels().Get(k_challenge), 0).TimeLimit(),
              210);
    options.ChallengeStages = true;
    panel->UpdateLevelInfo();
    EXPECT_FALSE(IsSeen(panel, "More/Once"));
    EXPECT_TRUE(IsSeen(panel, "Things/Left"));
}

TEST_F(WorldMap, AMarkerCanAppearLater) {
    PlayedGame::Play();
    Localization::Import("Level", "Term,en\nLevel_Grasslands_5,{#}. Pool\n");
    Ref<WorldMapManager> map = WorldMapManager::Instance();
    int highest = LevelDataManager::S().HighestLevelID;
    NecessaryLevelData::Of(k_place).Stats.m_timesWon = 1;
    auto marker = Node::Create("Late")->AddComponent<WorldMapLocation>();
    marker->LevelId = k_place;
    map->OpenLevel(marker);
    EXPECT_GT(LevelDataManager::S().HighestLevelID, highest);
    EXPECT_EQ(marker->GetLevelName(), "9. Pool");
    marker->GetNode()->SetActive(false);
    map->OpenLevel(marker);
    EXPECT_FALSE(marker->GetNode()->IsActiveSelf()) << "it was already open";

    EXPECT_TRUE(LocationLevels{"Level_Start_1"}.StartsVisibleOnMap());
    EXPECT_FALSE(LocationLevels{k_place}.StartsVisibleOnMap());
}

TEST_F(WorldMap, TheSkipButtonLeadsToASidePlaceOnceTheMainPathIsWon) {
    PlayedGame::Play();
    for (const char* level : {"Level_Outskirts_3", "Level_Outskirts_4"})
        NecessaryLevelData::Of(level).Stats.m_timesWon = 1;
    OpenMap();
    const MapLocationMgr& places = MapLocationMgr::Ins();
    EXPECT_EQ(places.HighestUnlockLevel->LevelId, "Level_Outskirts_4");
    ASSERT_TRUE(places.NewestToWin);
    EXPECT_EQ(places.NewestToWin->LevelId, "Level_Outskirts_5");
    Ref<WorldMap_UIEventHandler> screen = WorldMap_UIEventHandler::Instance();
    screen->SkipToLastLevelButtonClicked();
    EXPECT_EQ(screen->LevelInfoPanelScript->ShownLevel(), places.NewestToWin->ActiveLevelID());
}

TEST_F(WorldMap, ANewPlaceIsShownUnlessThePlayerHasChosenAnother) {
    PlayedGame::Play();
    enum { Nothing, Camp, Onward };
    struct Case {
        const char* won;
        int tapped;
        const char* shown;
        bool isArrowAtCamp = false;
    };
    for (const Case& each : {Case{"Level_Start_4", Nothing, "", true},  // the camp itself is new
                             {"Level_Start_4", Camp, "Level_Home"},
                             {"Level_Start_4", Onward, "Level_Grasslands_1"},
                             {"Level_Grasslands_1", Nothing, "Level_Grasslands_2"},
                             {"Level_Grasslands_1", Camp, "Level_Home"}}) {
        NecessaryLevelData::Of(each.won).Stats.m_timesWon = 1;
        WorldMapManager::Instance()->mostRecentLevelId = each.won;
        Game::S().m_levelIDJustCompletedForFirstTime = each.won;
        OpenMap();
        Ref<WorldMap_UIEventHandler> screen = WorldMap_UIEventHandler::Instance();
        EXPECT_EQ(screen->LevelInfoPanelScript->ShownLevel(), "");
        if (each.tapped == Camp) screen->CampButtonClicked();
        if (each.tapped == Onward) screen->SkipToLastLevelButtonClicked();
        Run(2);
        EXPECT_EQ(screen->LevelInfoPanelScript->ShownLevel(), each.shown);
        EXPECT_EQ(screen->CampLevelArrow->IsActiveSelf(), each.isArrowAtCamp);
    }
}

TEST_F(WorldMap, ADragThatBeginsOnAPlaceMovesTheMap) {
    PlayedGame::Play();
    OpenMap();
    Ref<CameraManager> camera = CameraManager::Instance();
    const MapLocationMgr::Location& place = MapLocationMgr::Ins().NewestToWin;
    Vector2 world = WorldMapManager::GetLocationDefinitionPosition(place);
    WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->Close();
    camera->CenterAt(world.x + 2, world.y);
    Run(3);  // until the curtain is open
    Vector2 finger = camera->GetCamera()->WorldToScreen({world, 0});
    float before = camera->Position().x;
    inject::Mouse(finger, false);
    Run(0.1f);
    ASSERT_TRUE(UiEvents::NodeAt(finger));
    EXPECT_EQ(UiEvents::NodeAt(finger)->Name(), place->LevelId);
    for (int step = 0; step <= 10; ++step) {
        inject::Mouse(finger - Vector2(float(step) * 12, 0), true);
        RunFrame();
    }
    EXPECT_GT(camera->Position().x, before + 0.7f);
    inject::Mouse(finger - Vector2(120, 0), false);
    Run(0.5f);
    EXPECT_EQ(WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->ShownLevel(), "");
}

TEST_F(WorldMap, TheNextPlaceIsMovedOutFromUnderTheButtons) {
    PlayedGame::Play();
    for (const char* level : {"Level_Grasslands_1", "Level_Grasslands_2"})
        NecessaryLevelData::Of(level).Stats.m_timesWon = 1;
    OpenMap();
    WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->Close();
    Ref<CameraManager> camera = CameraManager::Instance();
    const MapLocationMgr::Location& place = MapLocationMgr::Ins().NewestToWin;
    float world = WorldMapManager::GetLocationDefinitionPosition(place).x;
    auto right = [&] { return camera->Position2DRight().x - world; };
    for (auto [before, after] : {std::pair(0.5f, 2.6f), {5.f, 5.f}}) {
        camera->CenterAt(camera->Position().x - right() + before, 0);
        Run(0.2f);
        WorldMapManager::Instance()->ShowWhole(place);
        Run(0.2f);
        EXPECT_NEAR(right(), after, 0.05f);
    }
}

TEST_F(WorldMap, TheCampIgnoresTouchesWhileItHeals) {
    PlayedGame::Play();
    NecessaryLevelData::Of("Level_Start_4").Stats.m_timesWon = 1;
    Ref<Node> node = Node::Create("Camp");
    node->AddComponent<GameObjectTouchScale>();
    auto marker = node->AddComponent<WorldMapLocation>();
    marker->LevelId = "Level_Home";
    WorldMapManager::Instance()->OpenLevel(marker);
    for (bool isHealing : {true, false}) {
        WorldMapManager::Instance()->IsCampHealing = isHealing;
        marker->On_GameObject_Held();
        EXPECT_EQ(node->LocalScale().x > 1, !isHealing);
    }
}

TEST_F(WorldMap, StarsAreSpacedByTheWidthOfTheirPicture) {
    PlayedGame::Play();
    auto set = Node::Create("Stars")->AddComponent<Component_MapStarSet>();
    set->decideByMe = false;
    set->SetLocation(1, 3, false);
    auto stars = set->GetNode()->GetComponentsInChildren<Component_MapStarPair>();
    ASSERT_EQ(stars.Count(), 3);
    EXPECT_GT(stars[0]->Width(), 1);
    EXPECT_NEAR(stars[2]->GetNode()->LocalPosition().x, stars[0]->Width(), 0.01);
    EXPECT_NEAR(stars[0]->GetNode()->LocalPosition().x, -stars[0]->Width(), 0.01);
}

TEST(WorldMap_PlaceZ, IsFartherBackTheHigherItIs) {
    Ref<Node> node = Node::Create("Tree");
    auto place = node->AddComponent<WorldMap_PlaceZ>();
    struct {
        float y, z;
        bool isInverted;
    } cases[] = {{18, 0, false}, {25, 1, false}, {18, 1, true}, {32, -1, true}};
    for (const auto& each : cases) {
        node->SetPosition({3, each.y, 7});
        place->InvertSort = each.isInverted;
        place->Place();
        EXPECT_NEAR(node->Position().z, each.z, 0.001) << each.y;
    }
}

TEST_F(WorldMap, ACinematicCanShowAPlace) {
    PlayedGame::Play();
    Run(2);  // the curtain rises
    CinematicsData film;
    film.LevelId = LevelName("Level_Outskirts_5");
    film.TransitionDuration = 0.5f;
    film.CinematicDuration = 2;
    bool isOver = false;
    Ref<ZoCinematicController> films = ZoCinematicController::Instance();
    ASSERT_TRUE(films->TryStartCinematic(film, {films, [&] { isOver = true; }}));
    Run(0.5);
    Ref<Node> touched = UiEvents::NodeAt({Screen::Width() / 2.f, Screen::Height() / 2.f});
    EXPECT_TRUE(touched && touched->IsBelow(films->GetNode())) << "touches don't reach the map";
    Run(1.5);
    EXPECT_FALSE(isOver) << "the player has two seconds to look";
    Run(2);
    EXPECT_TRUE(isOver);
    Vector2 place = WorldMapManager::GetLocationDefinitionPosition(
        WorldMapManager::GetLocationForLevelID("Level_Outskirts_5"));
    EXPECT_NEAR(CameraManager::Instance()->Position2D().x, place.x, 0.5);
}
