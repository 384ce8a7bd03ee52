#pragma once
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "engine/core/MainThread.h"
#include "engine/core/Scene.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "save/engine/ZoSaveLoad.h"
#include "tests/base/save/SaveTesting.h"

/// The real game with a player's saves, starting with Play.
struct PlayedGame : testing::Test {
    void SetUp() override {
        Places::SetPackage("build/package");
        StartStore();
    }
    void TearDown() override {
        while (background::UnderWay()) RunFrame();  // copies of the database
    }
    /// Returns the state in which it ends.
    static GameStateID Play() {
        Game::S().InLoginMode = false;
        GameDebugHelper::S().skipInitialEvent = true;
        Scenes::Load("Scene__GameLoader");
        for (int frame = 0; frame < 300 && Game::S().GameState < GameStateID::WorldMap; ++frame) RunFrame();
        RunFrame();
        return Game::S().GameState;
    }
    static GameStateID PlayInCamp() {
        if (Play() != GameStateID::WorldMap) return Game::S().GameState;
        Game::LoadLevel("Level_Home");
        for (int frame = 0; frame < 300 && Game::S().GameState != GameStateID::InLevel; ++frame) RunFrame();
        return Game::S().GameState;
    }
    /// The disk stays as it is; the process starts again.
    static GameStateID PlayAgain() {
        while (background::UnderWay()) RunFrame();
        ResetEngine();
        StartStore();
        return Play();
    }

    template <records::Record T>
    static void Write(const std::string& file, const T& record) {
        Write(file, records::Export(record).WriteToJson());
    }
    static void Write(const std::string& file, std::string text) {
        SQLiteHelper(DatabasePath(), false).Write({{file, [=] { return text; }}});
    }
    static std::string Saved(const std::string& file) { return RowsOf(DatabasePath())[file]; }
    /// None if the file isn't on disk. To compare files, read them from the same rows, as a
    /// save may come in between.
    template <records::Record T>
    static std::optional<T> Read(const std::string& file,
                                 std::map<std::string, std::string> rows = RowsOf(DatabasePath())) {
        std::string text = rows[file];
        if (text.empty()) return {};
        std::optional<T> record(std::in_place);
        records::Import(*record, *ZoSyncObject::ReadFromJson(text));
        return record;
    }
};
