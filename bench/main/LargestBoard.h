#pragma once
#include <filesystem>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/grid/MapFile.h"
#include "core/game/Game.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/files/Places.h"
#include "engine/picking/Collider.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "sound/AudioManager.h"

// 80 x 100 cells, a third of them dead.
inline constexpr int k_width = 80, k_height = 100;

inline MapData LargestMap() {
    Places::SetData(std::filesystem::temp_directory_path() / "hallowfen-bench-board");
    MapFile::Layer ground{"Ground", k_width, k_height, {}}, death = ground;
    death.name = "Death";
    for (int at = 0; at < k_width * k_height; ++at) {
        ground.gids.push_back(1 + at % 4);
        death.gids.push_back(at % k_width < 27 ? 22 + at % 5 : 0);
    }
    return MapData(MapFile{{{1, "Land"}}, {ground, death}}.ToBytes());
}

inline Ref<Board> OpenLargest(const MapData& map) {
    AudioManager::S().IsSoundOn = false;
    Ref<Board> board = Node::Create("Board")->AddComponent<Board>();
    Shared<Level> level = Game::S().CurrentLevel = Make<Level>();
    board->LoadNewBoard(level, map);
    return board;
}

/// Puts up to 3,000 objects on the living cells, of the given number of kinds, which can merge.
inline List<Ref<DrawnObject>> Fill(
    Ref<Board> board, int kinds, void (*change)(MatchObjectDefinition&) = [](auto&) {}) {
    MatchObjectDefinition::S().Definitions.Clear();
    for (int i = 0; i < kinds; ++i) {
        auto recipe = std::make_unique<MatchRecipe>();
        auto kind = std::make_unique<MatchObjectDefinition>();
        kind->PrefabName.assign("Thing" + std::to_string(i));
        kind->Draggable = kind->Selectable = kind->Saves = true;
        kind->MatchRecipe = recipe.get();
        change(*kind);
        recipe->m_inputPrefabName = kind->PrefabName;
        MatchRecipe::S().owned.Items().push_back(std::move(recipe));
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    }
    List<Ref<DrawnObject>> objects;
    for (const Ref<Cell>& cell : board->LivingCells) {
        if (objects.Count() == 3000) break;
        Ref<Node> node = Node::CreateInactive("thing");
        node->AddComponent<SpriteRenderer>();
        node->AddComponent<BoxCollider>();
        auto idle = node->AddComponent<Component_BaseAnimTween>();
        idle->m_TweenPosY = 0.05f;
        idle->m_animTimePos = 1.2f;
        auto object = node->AddComponent<DrawnObject>();
        object->Definition = object->OriginalDefinition =
            MatchObjectDefinition::Find("Thing" + std::to_string(objects.Count() % kinds));
        node->SetActive(true);
        object->SetRootPosition(cell->Center());
        object->OccupyMetaCell(MetaCell(cell->m_xIndex, cell->m_yIndex, 1, 1));
        objects.Add(object);
    }
    Game::S().CurrentLevel->LoadComplete = true;
    Game::S().GameState = GameStateID::InLevel;
    for (int i = 0; i < 60; ++i) RunFrame(false);
    return objects;
}
