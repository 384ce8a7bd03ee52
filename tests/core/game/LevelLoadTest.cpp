#include <gtest/gtest.h>

#include "core/game/Game.h"
#include "core/game/GameData.h"
#include "data/FileUtils.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/App.h"
#include "engine/templates/SceneLoader.h"
#include "level/Level.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "tests/save/SaveTesting.h"

namespace {
struct LevelLoad : testing::Test {
    void SetUp() override { Places::SetPackage("build/package"); }
    void RunUntil(GameStateID state) {
        for (int frame = 0; frame < 2000 && Game::S().GameState != state; ++frame) RunFrame();
        RunFrame();
        ASSERT_EQ(Game::S().GameState, state);
    }
    void ExpectErrorScene() {
        RunUntil(GameStateID::Error);
        EXPECT_EQ(Scenes::Active(), "Scene__Error");
        EXPECT_TRUE(FindNode("FatalFailure"));
        EXPECT_FALSE(Game::InLevelOrHome());
    }
};
}  // namespace

TEST_F(LevelLoad, OneRequestAtATime) {
    LogCapture log;
    Game::Request_LoadLevel("Level_1");
    Game::Request_LoadLevel("Level_Home");
    for (int frame = 0; frame < 5; ++frame) RunFrame();
    Game::Request_LoadLevel("Level_Home");
    RunUntil(GameStateID::InLevel);
    EXPECT_EQ(Game::S().CurrentLevel->ID, "Level_1");
    EXPECT_FALSE(log.Has("two Loot Tables")) << "the tables were read twice";
}

TEST_F(LevelLoad, WhatCantBeOpenedEndsInTheErrorScene) {
    Game::Request_LoadLevel("Nowhere");
    ExpectErrorScene();
    Game::Request_LoadLevel("Level_1");
    RunUntil(GameStateID::InLevel);
}

TEST_F(LevelLoad, WithoutTheTablesNothingOpens) {
    Files::Write(Places::Data() + "/fen", "in the way of their copies");
    Game::Request_LoadLevel("Level_1");
    ExpectErrorScene();
}

TEST_F(LevelLoad, TablesThatAPowerCutEmptiedAreCopiedAgain) {
    for (const char* name : {"lb/levels.bytes", "pregenerate.bytes"}) {
        ResetEngine();
        Task<> copy = GameData::CopyFiles();
        for (int frame = 0; frame < 100 && !copy.IsDone(); ++frame) RunFrame();
        std::string table = FileUtils::Instance()->GetFilePath(name);
        ASSERT_NE(table, "");
        Files::Write(table, "");
        Game::Request_LoadLevel("Level_1");
        RunUntil(GameStateID::InLevel);
        EXPECT_GT(Files::Size(table), 0);
    }
}

TEST_F(LevelLoad, WhatIsPlayedIsSavedEachMinuteAndWhenMinimised) {
    frameclock::SetFixedStep(0.1);
    StartStore();
    ZoSyncManagerSQLite::S().userId = [] { return std::optional<std::string>("anna"); };
    Game::S().IsPlayingGame = true;
    Game::Request_LoadLevel("Level_Home");
    RunUntil(GameStateID::InLevel);
    auto saved = [] { return std::stoll(RowsOf(DatabasePath())["__timeStamp"]); };
    auto play = [](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) RunFrame();
    };
    play(62);
    EXPECT_TRUE(RowsOf(DatabasePath()).contains("Level_Home"));
    int64_t first = saved(), backup = LocalBinaryDBMgr::GetInstance().GetBinWriteTime("anna");
    EXPECT_GT(backup, 0);
    play(60);
    EXPECT_NEAR(saved() - first, 60, 2);
    int64_t second = saved();
    play(20);
    App::Paused()(true);
    EXPECT_GT(saved(), second + 10);
    play(300);
    EXPECT_GE(LocalBinaryDBMgr::GetInstance().GetBinWriteTime("anna"), backup + 300);
}

TEST_F(LevelLoad, ASyncErrorMeanwhileEndsIt) {
    Game::Request_LoadLevel("Level_1");
    Node::Create("Game")->AddComponent<Game>()->OnSyncError();
    for (int frame = 0; frame < 20; ++frame) RunFrame();
    EXPECT_EQ(Scenes::Active(), "Scene__Error");
}
