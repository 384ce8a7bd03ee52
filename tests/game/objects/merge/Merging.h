#pragma once
#include "core/game/GameSettings.h"
#include "engine/core/Scene.h"
#include "level/GameActionHandler.h"
#include "loot/LootBundle.h"
#include "objects/merge/BoardCheck.h"
#include "objects/merge/ChainMatchInfo.h"
#include "objects/merge/LookCheck.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchRecipe.h"
#include "save/records/LevelRecords.h"
#include "tests/game/board/SmallBoard.h"

/// A board with seeds, which merge into sprouts, which merge into flowers. Sparks need no cell, and merge
/// into seeds.
struct Merging : SmallBoard {
    void SetUp() override {
        SmallBoard::SetUp();
        for (const char* name : {"Seed", "Sprout", "Flower", "Spark", "Loot_Orb_1_Root"}) AddKind(name);
        Kind("Loot_Orb_1_Root").RequiresCellPlacement = Kind("Spark").RequiresCellPlacement = false;
        Kind("Loot_Orb_1_Root").Categories.Add(CategoryID::LootOrbs);
        Combine("Seed", "Sprout");
        Combine("Sprout", "Flower");
        Combine("Spark", "Seed");
        GameActionHandler::S().OnAction.Add(
            {listener.Get(), [this](GameActionTypeID id, Ref<DrawnObject>, int count) {
                 actions += EnumText(id) + std::to_string(count) + " ";
             }});
    }

    void TearDown() override {
        SaveData_Level::S().CurrentLoadedData.reset();
        SmallBoard::TearDown();
    }

    static void AddKind(const std::string& name) {
        Put(name + ".node",
            R"({"name": ")" + name + R"(", "DrawnObject": {}, "BoxCollider": {"size": [0.8, 0.8]}})");
        auto kind = std::make_unique<MatchObjectDefinition>();
        kind->PrefabName = name;
        kind->Draggable = kind->Selectable = kind->Saves = true;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    }
    static MatchObjectDefinition& Kind(const std::string& name) { return *MatchObjectDefinition::Find(name); }
    static void Combine(const std::string& input, const std::string& output) {
        auto recipe = std::make_unique<MatchRecipe>();
        recipe->m_inputPrefabName = input;
        recipe->m_defaultOutput.m_outputPrefabName = output;
        Kind(input).MatchRecipe = recipe.get();
        MatchRecipe::S().owned.Items().push_back(std::move(recipe));
    }

    void Play(const std::vector<std::string>& rows) {
        Open(rows);
        level->LoadComplete = true;
        Game::S().CurrentLevel = level;
        Game::S().GameState = GameStateID::InLevel;
    }
    /// Leaves the board like for another scene.
    void Leave() {
        Game::S().IsChangingScenes = true;
        DestroyNow(board->GetNode());
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object) DestroyNow(object->m_root);  // carried things are destroyed with their carrier
        Game::S().IsChangingScenes = false;
        ResetSceneStatics();
    }
    /// Opens it again, as it was saved.
    void Reopen(const std::vector<std::string>& rows, std::shared_ptr<SaveData_Level> save) {
        Leave();
        SaveData_Level::S().CurrentLoadedData = save;
        loading = Make<Level>();
        Game::S().CurrentLevel = loading;
        Merging::Play(rows);
        RunFrame();
    }
    std::shared_ptr<SaveData_Level> Save() {
        auto save = std::make_shared<SaveData_Level>();
        save->m_boardData = board->GetSaveDataObject();
        save->m_drawnObjectsData = DrawnObject::GetSaveDataForAllDrawnObjects();
        for (SaveData_DrawnObject& record : save->m_drawnObjectsData) {
            SaveData_DrawnObject read;
            records::Import(read, records::Export(record));
            record = read;
        }
        return save;
    }
    Ref<DrawnObject> Put(const std::string& name, int x, int y) {
        return Kind(name).CreateInMetaCell(MetaCell(x, y, 1, 1));
    }
    using SmallBoard::Put;
    /// Like a finger that waits there.
    void HoldOver(Ref<DrawnObject> object, int x, int y) {
        RunFrame();
        object->Select();
        object->FollowPlayerTo(MetaCell(x, y, 1, 1));
        Wait(1);
    }
    /// Like a finger.
    void Drop(Ref<DrawnObject> object, int x, int y) {
        RunFrame();
        object->Select();
        object->FollowPlayerTo(MetaCell(x, y, 1, 1));
        object->Deselect();
    }
    void Wait(float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            RunFrame();
            EXPECT_EQ(OddLooksAtRest(), "");
        }
    }
    static int Count(const std::string& name) { return DrawnObject::GetObjectCountOfType(&Kind(name)); }
    /// The board's data is consistent, and everything on it has come to rest.
    void ExpectConsistent() {
        EXPECT_EQ(BoardFaults(), "");
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            EXPECT_EQ(object->State(), MatchStateID::Idle) << object->ToString();
        for (const Ref<Cell>& cell : board->AllCells) EXPECT_FALSE(cell->m_overlapOccupant);
    }

    Shared<Level> listener = Make<Level>(), loading;
    std::string actions;
};
