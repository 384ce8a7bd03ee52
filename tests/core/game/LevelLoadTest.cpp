#include <gtest/gtest.h>

#include "core/game/Game.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "level/Level.h"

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

TEST_F(LevelLoad, ASyncErrorMeanwhileEndsIt) {
    Game::Request_LoadLevel("Level_1");
    Node::Create("Game")->AddComponent<Game>()->OnSyncError();
    for (int frame = 0; frame < 20; ++frame) RunFrame();
    EXPECT_EQ(Scenes::Active(), "Scene__Error");
}
