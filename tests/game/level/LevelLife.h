#pragma once
#include "engine/core/Time.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/LevelRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "tests/base/save/PlayedGame.h"
#include "ui/VictoryScreen.h"

/// Visits to the levels of the real game.
struct LevelLife : PlayedGame {
    static Level& Current() { return *Game::S().CurrentLevel; }
    /// From the map it gets there by itself.
    static void RunUntilIn(const std::string& id) {
        for (int frame = 0;
             frame < 3000 && !(Game::S().GameState == GameStateID::InLevel && Current().ID == id); ++frame) {
            if (Game::InWorld()) Game::LoadLevel(id);
            RunFrame(false);
        }
        ASSERT_TRUE(Game::InLevelOrHome());
        ASSERT_EQ(Current().ID, id);
        RunFrame(false);
    }
    static void Play() {
        PlayedGame::Play();
        RunUntilIn("Level_Home");
    }
    static void Go(const std::string& id) {
        Game::LoadLevel(id);
        RunUntilIn(id);
    }
    /// Otherwise it would wait for the player.
    static void SkipVictoryScreen() {
        Destroy(VictoryScreen::Instance()->GetNode());
        frameclock::SetFixedStep(1 / 60.0);  // a new start resets this, and a victory takes a while
    }
    static Ref<DrawnObject> Put(const std::string& name) { return DrawnObject::CreateInFreeCell(name, {}); }
    static int Count(const std::string& name) {
        return DrawnObject::GetObjectCountOfType(MatchObjectDefinition::Find(name));
    }
    static int CountSaved(const std::string& level, const std::string& name) {
        auto save = Read<SaveData_Level>(level).value_or(SaveData_Level());
        return int(std::ranges::count(save.m_drawnObjectsData, name, &SaveData_DrawnObject::m_prefabName));
    }
    static SaveData_LevelStats Stats(const std::string& level) {
        return Read<SaveData_LevelStats>(level + "_stats").value_or(SaveData_LevelStats());
    }
    /// In all bubbles on the board.
    static int CountInBubbles(const std::string& name) {
        int count = 0;
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object->m_customLootBundle)
                for (const std::string& item : object->m_customLootBundle->GetAllItems())
                    count += item == name;
        return count;
    }
    static void Flush() {
        RunFrame();
        ASSERT_TRUE(FlushSync());
    }
};
