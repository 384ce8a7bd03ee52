#include <set>

#include "core/app/Context.h"
#include "core/game/GameSettings.h"
#include "data/FCConsts.h"
#include "level/ConfigMgr.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "tests/base/save/PlayedGame.h"
#include "tests/game/ui/UiTesting.h"
#include "worldmap/Component_ZomblinTower.h"
#include "worldmap/LocationLevels.h"
#include "worldmap/WorldMapManager.h"

/// A new player, led by the guide.
struct GuidesWorld : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        ASSERT_EQ(Play(), GameStateID::WorldMap);
        GameSettings::S().isRerarEnabled = true;
    }
    static void OpenMap() {
        Game::Request_LoadWorldMap();
        for (int frame = 0; frame < 300 && !(Game::InWorld() && Scenes::Active() == "Scene_WorldMap_v2");
             ++frame)
            RunFrame();
        RunFrame();
    }
    static void Win(const std::string& level) { NecessaryLevelData::Of(level).Stats.m_timesWon = 1; }
    static bool IsOpen(const std::string& level) { return LocationLevels{level}.IsUnlocked(); }
    /// The first one that blocks the way to the camp.
    static Ref<Component_ZomblinTower> FirstTower() {
        for (const Ref<Component_ZomblinTower>& tower : FindComponents<Component_ZomblinTower>(true))
            if (tower->GetNode()->Name() == "camp_1") return tower;
        return {};
    }
};

TEST_F(GuidesWorld, EachTowerOfTheMapFallsWithALevel) {
    OpenMap();
    std::multiset<std::string> standing, named;
    for (const Ref<Component_ZomblinTower>& tower : FindComponents<Component_ZomblinTower>())
        standing.insert(tower->GetNode()->Name());
    ConfigMgr::Instance()->GetLevels().LoadAll([&](const std::string&, const LevelData& level) {
        if (level.HasZomblinTower()) named.insert(level.ZomblinTowerID);
    });
    EXPECT_EQ(standing, named);
    EXPECT_EQ(named.size(), 10);
    EXPECT_EQ(LevelDataManager::S().HighestLevelID, 1) << "closed places are visible, too";
}

TEST_F(GuidesWorld, ATappedTowerSaysOneThingAfterAnother) {
    OpenMap();
    Ref<Component_ZomblinTower> tower = FindComponents<Component_ZomblinTower>()[0];
    auto said = [&] {
        std::string texts;
        for (const Ref<Node>& text : tower->GetNode()->Find("Says")->Children())
            if (text->IsActiveInTree()) texts += text->Name() + " ";
        return texts;
    };
    EXPECT_EQ(said(), "");
    for (const char* text : {"Falls ", "Tickles ", "Stays ", "Falls "}) {
        tower->On_GameObject_Tapped();
        EXPECT_EQ(said(), text);
        for (int frame = 0; frame < 70; ++frame) RunFrame();
    }
    EXPECT_EQ(said(), "Falls ") << "the previous text has expired, this one hasn't";
    for (int frame = 0; frame < 60; ++frame) RunFrame();
    EXPECT_EQ(said(), "");
    tower->On_GameObject_Tapped();
    FindComponents<Component_ZomblinTower>()[1]->On_GameObject_Tapped();
    EXPECT_EQ(said(), "") << "another tower is speaking";
}

TEST_F(GuidesWorld, AFallingTowerIgnoresTaps) {
    Win("Level_Start_2");
    Game::S().m_levelIDJustCompletedForFirstTime = "Level_Start_2";
    OpenMap();
    Ref<Component_ZomblinTower> falling = FirstTower();
    ASSERT_TRUE(falling);
    for (int frame = 0; frame < 45; ++frame) RunFrame();
    falling->On_GameObject_Tapped();
    for (int frame = 0; frame < 10; ++frame) RunFrame();
    EXPECT_TRUE(falling->GetNode()->IsActiveSelf()) << "it is still falling";
    for (int frame = 0; frame < 90; ++frame) RunFrame();
    EXPECT_FALSE(falling->GetNode()->IsActiveSelf());
}

TEST_F(GuidesWorld, ATowerFallsOnce) {
    Win("Level_Start_2");
    Game::S().m_levelIDJustCompletedForFirstTime = "Level_Start_2";
    OpenMap();
    EXPECT_TRUE(FirstTower()->GetNode()->IsActiveSelf());
    Game::LoadLevel("Level_Start_1");
    for (int frame = 0; frame < 300 && !Game::InLevelOrHome(); ++frame) RunFrame();
    OpenMap();
    EXPECT_EQ(Game::S().m_levelIDJustCompletedForFirstTime, "Level_Start_2")
        << "the player left before it was shown";
    EXPECT_FALSE(FirstTower()->GetNode()->IsActiveSelf());
}

TEST_F(GuidesWorld, TowersCloseTheLevelsBehindThem) {
    EXPECT_TRUE(WorldMapManager::AreAllTowersDestroyed("unheard of"));
    for (const char* level : {"Level_Start_2", "Level_Start_3"}) Win(level);
    EXPECT_EQ(WorldMapManager::GetTowersDestroyedProgress("camp"), "2/3");
    EXPECT_FALSE(IsOpen("Level_Home"));
    Win("Level_Start_4");
    EXPECT_TRUE(IsOpen("Level_Home"));

    NecessaryLevelData::Of("Level_Grasslands_8").Parents = {"Level_Grasslands_4"};
    Win("Level_Grasslands_4");
    EXPECT_FALSE(IsOpen("Level_Grasslands_8"));
    GameSettings::S().isRerarEnabled = false;
    EXPECT_TRUE(IsOpen("Level_Grasslands_8")) << "the usual map has no towers";
    GameSettings::S().isRerarEnabled = true;
    Win("Level_Grasslands_2");
    EXPECT_TRUE(IsOpen("Level_Grasslands_8"));
}

TEST_F(GuidesWorld, PlayersWithoutChalicesAreSentToTheCampOnlyIfItIsOpen) {
    for (bool isOpen : {false, true}) {
        if (isOpen)
            for (const char* level : {"Level_Start_2", "Level_Start_3", "Level_Start_4"}) Win(level);
        OpenMap();
        Currencies::SetCurrencyAmount(CurrencyID::Energy, 0);
        Currencies::ShowNotEnoughEnergyDialog();
        for (int frame = 0; frame < 90; ++frame) RunFrame();
        GameScreen::Press("Close");
        for (int frame = 0; frame < 90; ++frame) RunFrame();
        EXPECT_EQ(bool(GameScreen::View()), isOpen);
    }
    GameScreen::Press("Buttons/Orange");
    for (int frame = 0; frame < 300 && !Game::InAHomeArea(); ++frame) RunFrame();
    EXPECT_TRUE(Game::InAHomeArea());
}

TEST_F(PlayedGame, TheGuideStaysWithPlayersWhoOnceHadHim) {
    Context::PutData(FCConsts::SETTINGS__CONTEXT_KEY, FCConsts::AB_TEST_KEY__RERAR_ENABLED, true, true);
    Play();
    EXPECT_TRUE(GameSettings::S().isRerarEnabled);
    EXPECT_EQ(Scenes::Active(), "Scene_WorldMap_v2");
    ZoSaveLoad::SavePlayerData();
    ASSERT_TRUE(FlushSync());
    PlayAgain();  // the setting isn't sent any more
    EXPECT_TRUE(GameSettings::S().isRerarEnabled);
}
