#include <gtest/gtest.h>

#include "core/game/Game.h"
#include "core/game/GameData.h"
#include "core/game/GameSettings.h"
#include "core/start/GameLoader.h"
#include "data/FileUtils.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "level/Level.h"
#include "ui/LevelCurtain.h"

namespace {
struct LevelLoad : testing::Test {
    void SetUp() override {
        Places::SetPackage("build/package");
        Scenes::Load("Scene__GameLoader");
    }
    void OpenTheCamp() {
        RunUntil(GameStateID::WorldMap);
        Game::LoadLevel("Level_Home");
        RunUntilIn("Level_Home");
    }
    void RunUntil(GameStateID state) {
        for (int frame = 0; frame < 2000 && Game::S().GameState != state; ++frame) RunFrame();
        RunFrame();
        ASSERT_EQ(Game::S().GameState, state);
    }
    void RunUntilIn(const std::string& levelID) {
        for (int frame = 0; frame < 300 && (!Game::InLevelOrHome() || Game::S().CurrentLevel->ID != levelID);
             ++frame)
            RunFrame();
        RunUntil(GameStateID::InLevel);
        ASSERT_EQ(Game::S().CurrentLevel->ID, levelID);
    }
};
}  // namespace

TEST_F(LevelLoad, OneRequestAtATime) {
    OpenTheCamp();
    Game::LoadLevel("Level_1");
    Game::LoadLevel("Level_Home");
    for (int frame = 0; frame < 5; ++frame) RunFrame();
    Game::LoadLevel("Level_Home");
    RunUntilIn("Level_1");
    EXPECT_EQ(Game::S().m_previousScene, SceneID::Scene_Level);
}

TEST_F(LevelLoad, ANewDestinationDuringLoadingIsReached) {
    for (int frames : {6, 7, 9, 20}) {  // its scene is being read, waits for the curtain to close, is there
        OpenTheCamp();
        while (LevelCurtain::Current()->GetNode()->IsActiveSelf()) RunFrame();
        Game::LoadLevel("Level_1");
        for (int frame = 0; frame < frames; ++frame) RunFrame();
        Game::Request_LoadWorldMap_WithoutSave();
        RunUntil(GameStateID::WorldMap);
        EXPECT_FALSE(Game::S().IsChangingScenes);
    }
}

TEST_F(LevelLoad, AnUnreadableLevelLeadsToTheMap) {
    RunUntil(GameStateID::WorldMap);
    Game::LoadLevel("Level_1");
    RunUntilIn("Level_1");
    LogCapture log;
    Game::LoadLevel("Nowhere");  // not in any table
    RunUntil(GameStateID::WorldMap);

    Files::MakeFolder(Places::Data() + "/Levels");
    Files::Write(Places::Data() + "/Levels/Level_1.bytes", "no map");
    Places::AddOverlay(Places::Data());
    Game::LoadLevel("Level_1");
    RunUntil(GameStateID::LoadingLevel);
    RunUntil(GameStateID::WorldMap);
    EXPECT_TRUE(log.Has("Error when loading level: Level_1."));

    Files::Write(Places::Data() + "/Levels/Level_Home.bytes", "no map");
    for (int ways = 0; ways < 2; ++ways) {
        Game::LoadLevel("Level_Home");
        RunUntil(GameStateID::LoadingLevel);
        RunUntil(GameStateID::WorldMap);
    }
}

TEST_F(LevelLoad, WithoutAMapAnUnreadableCampEndsPlay) {
    Files::MakeFolder(Places::Data() + "/Levels");
    Files::Write(Places::Data() + "/Levels/Level_Home.bytes", "no map");
    Places::AddOverlay(Places::Data());
    while (FileUtils::Instance()->GetVersionFolderName() == "/Ver0") RunFrame();
    std::string updates = FileUtils::DataPath() + FileUtils::Instance()->GetVersionFolderName() + "/update";
    Files::MakeFolder(updates);
    Files::Write(updates + "/Legacy.json", "no levels");
    RunUntil(GameStateID::Error);
    EXPECT_EQ(Scenes::Active(), "Scene__Error");
    EXPECT_TRUE(FindNode("FatalFailure"));
    EXPECT_FALSE(Game::InLevelOrHome());
}

TEST_F(LevelLoad, SomeNodesAppearOnlyOnceTheDataIsLoaded) {
    Scenes::Loaded().Add(
        +[](std::string, int) { GameLoader::Instance()->_enableAfterLoading = {FindNode("Logo")}; });
    RunFrame();
    Ref<Node> logo = GameLoader::Instance()->_enableAfterLoading[0];
    EXPECT_FALSE(logo->IsActiveSelf());
    while (!Game::IsLoaded()) RunFrame();
    RunFrame();
    EXPECT_TRUE(logo->IsActiveSelf());
}

TEST_F(LevelLoad, AMissingWorldFallsBackToTheFirstMap) {
    GameSettings::S().worldMapName = "Moon";  // removed since the last run
    RunUntil(GameStateID::WorldMap);
    EXPECT_EQ(Scenes::Active(), "Scene_WorldMap");
    EXPECT_TRUE(Game::IsLegacyWorld() && Game::InWorld());
}

TEST_F(LevelLoad, WithoutRoomForCopiesTheTablesAreReadFromThePackage) {
    Files::Write(Places::Data() + "/fen", "in the way of the copies");
    RunUntil(GameStateID::WorldMap);
}

TEST_F(LevelLoad, TablesThatAPowerCutEmptiedAreCopiedAgain) {
    for (const char* name : {"lb/levels.bytes", "pregenerate.bytes"}) {
        ResetEngine();
        Task<> copy = GameData::CopyFiles();
        for (int frame = 0; frame < 100 && !copy.IsDone(); ++frame) RunFrame();
        std::string table = FileUtils::Instance()->GetFilePath(name);
        ASSERT_NE(table, "");
        Files::Write(table, "");
        Scenes::Load("Scene__GameLoader");
        RunUntil(GameStateID::WorldMap);
        EXPECT_GT(Files::Size(table), 0);
    }
}

TEST_F(LevelLoad, ASyncErrorDuringLoadingEndsIt) {
    RunUntil(GameStateID::LoadingWorldMap);
    Game::OnSyncError();
    for (int frame = 0; frame < 50; ++frame) RunFrame();
    EXPECT_EQ(Scenes::Active(), "Scene__Error");
    EXPECT_EQ(Game::S().GameState, GameStateID::Error);
}
