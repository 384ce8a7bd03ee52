// What the largest board costs: 80 x 100 cells, a third of them dead, with and without 3,000 objects.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/grid/MapFile.h"
#include "core/game/Game.h"
#include "core/game/GameData.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/files/Places.h"
#include "fx/AudioManager.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
constexpr int k_width = 80, k_height = 100;

MapData LargestMap() {
    Places::SetData(std::filesystem::temp_directory_path() / "hallowfen-bench-board");
    MapFile::Layer ground{"Ground", k_width, k_height, {}}, death = ground;
    death.name = "Death";
    for (int at = 0; at < k_width * k_height; ++at) {
        ground.gids.push_back(1 + at % 4);
        death.gids.push_back(at % k_width < 27 ? 22 + at % 5 : 0);
    }
    return MapData(MapFile{{{1, "Land"}}, {ground, death}}.ToBytes());
}

Ref<Board> OpenLargest(const MapData& map) {
    AudioManager::S().IsSoundOn = false;
    Ref<Board> board = Node::Create("Board")->AddComponent<Board>();
    Shared<Level> level = Game::S().CurrentLevel = Make<Level>();
    board->LoadNewBoard(level, map);
    return board;
}

void Open(benchmark::State& state) {
    ResetEngine();
    MapData map = LargestMap();
    for (auto _ : state) {
        Ref<Board> board = OpenLargest(map);
        state.PauseTiming();
        state.counters["cells"] = board->AllCells.Count();
        DestroyNow(board->GetNode());
        state.ResumeTiming();
    }
}
BENCHMARK(Open)->Unit(benchmark::kMillisecond);

void FrameAtRest(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    OpenLargest(LargestMap());
    RunFrame(false);
    for (auto _ : state) RunFrame(false);
}
BENCHMARK(FrameAtRest)->Unit(benchmark::kMicrosecond);

void HealAll(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        ResetEngine();
        frameclock::SetFixedStep(1 / 60.0);
        Ref<Board> board = OpenLargest(LargestMap());
        RunFrame(false);
        state.ResumeTiming();
        for (const Ref<Cell>& cell : board->DeadCells) cell->TryInstantHeal();
        RunFrame(false);
    }
}
BENCHMARK(HealAll)->Unit(benchmark::kMillisecond);

void FindCells(benchmark::State& state) {
    ResetEngine();
    Ref<Board> board = OpenLargest(LargestMap());
    int i = 0;
    for (auto _ : state) {
        ++i;
        Vector2 place = Board::MapGridToWorld(float(i % 90) - 5, float(i % 110) - 5);
        benchmark::DoNotOptimize(board->GetCellNear(place));
        benchmark::DoNotOptimize(board->GetDeadCellsClosestTo(place, 3, DeadCellSearchID::NeedsHealing));
        benchmark::DoNotOptimize(board->GetMetaCellNear({.width = 2, .height = 2, .anchor = place}));
    }
}
BENCHMARK(FindCells)->Unit(benchmark::kMicrosecond);

void Save(benchmark::State& state) {
    ResetEngine();
    Ref<Board> board = OpenLargest(LargestMap());
    for (auto _ : state) benchmark::DoNotOptimize(board->GetSaveDataObject());
}
BENCHMARK(Save)->Unit(benchmark::kMillisecond);

/// Objects stand on the living land, row by row, of all these kinds in turn.
Ref<Board> OpenWithObjects(const std::vector<std::string>& kinds) {
    Game::S().IsChangingScenes = true;  // the objects of the last benchmark go without a word
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    MapData map = LargestMap();
    GameData::Load().Forget();
    while (!Game::S().IsDataLoaded) RunFrame(false);
    Ref<Board> board = OpenLargest(map);
    Game::S().CurrentLevel->LoadComplete = true;
    Game::S().GameState = GameStateID::InLevel;
    for (int i = 0; i < 3000; ++i)
        MatchObjectDefinition::Find(kinds[size_t(i) % kinds.size()])
            ->CreateInMetaCell(MetaCell(27 + i % 50, i / 50, 1, 1), true);
    for (int i = 0; i < 600; ++i) RunFrame(false);  // until they have begun to sway
    return board;
}

void FrameOfFullCamp(benchmark::State& state) {
    OpenWithObjects({"Flower_1", "Mushroom_1", "Tree_3", "Rock_1", "Bush_2", "Shell_1"});
    for (auto _ : state) RunFrame(false);
}
BENCHMARK(FrameOfFullCamp)->Unit(benchmark::kMicrosecond);

void DragThroughFullCamp(benchmark::State& state) {
    Ref<Board> board = OpenWithObjects({"Flower_1", "Mushroom_1", "Tree_3", "Rock_1", "Bush_2", "Shell_1"});
    Ref<DrawnObject> dragged = board->GetCell(40, 30)->m_occupant;
    dragged->Select();
    int step = 0;
    for (auto _ : state) {  // a new cell every fourth frame
        if (++step % 4 == 0) dragged->UpdateDragOrClickTargetCell(MetaCell(30 + step / 4 % 40, 30, 1, 1));
        RunFrame(false);
    }
}
BENCHMARK(DragThroughFullCamp)->Unit(benchmark::kMicrosecond);

void FindPartnersAmongThousands(benchmark::State& state) {
    Ref<Board> board = OpenWithObjects({"Flower_1"});
    Ref<DrawnObject> object = board->GetCell(40, 30)->m_occupant;
    for (auto _ : state) {
        object->CheckForMatchPartners();
        state.counters["partners"] = object->m_matchPartners.Count();
        object->ClearMatchPartners();
    }
}
BENCHMARK(FindPartnersAmongThousands)->Unit(benchmark::kMillisecond);
}  // namespace
