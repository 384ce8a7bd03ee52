// Measures the largest board: 80 x 100 cells, a third of them dead.
#include <benchmark/benchmark.h>
#include <time.h>

#include "bench/main/LargestBoard.h"

#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "foundation/TimerService.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/records/LevelRecords.h"
#include "save/store/PersistencyService.h"

namespace {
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

/// 3,000 objects sway; one of them is dragged to another cell in each frame.
void FrameWhileDragging(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    Ref<Board> board = OpenLargest(LargestMap());
    List<Ref<DrawnObject>> objects = Fill(board, 10);
    state.counters["objects"] = objects.Count();
    Ref<DrawnObject> dragged = objects[1500];
    dragged->Select();
    int step = 0;
    for (auto _ : state) {
        int x = 30 + step++ % 40;
        dragged->UpdateDragOrClickTargetCell(MetaCell(x, 30, 1, 1));
        RunFrame(false);
    }
    Game::S().IsChangingScenes = true;  // the objects are destroyed with their board
}
BENCHMARK(FrameWhileDragging)->Unit(benchmark::kMicrosecond);

/// If all objects are alike, each search finds all of them.
void SearchAmongLikeObjects(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    Ref<Board> board = OpenLargest(LargestMap());
    List<Ref<DrawnObject>> objects = Fill(board, 1);
    for (auto _ : state) {
        objects[1500]->CheckForMatchPartners();
        state.counters["partners"] = objects[1500]->MatchPartners().Count();
        objects[1500]->ClearMatchPartners();
        state.PauseTiming();
        RunFrame(false);
        state.ResumeTiming();
    }
    Game::S().IsChangingScenes = true;
}
BENCHMARK(SearchAmongLikeObjects)->Unit(benchmark::kMicrosecond);

/// An autosave of a full level: the work of the main thread, and that of a worker.
void RecordOfLevel(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    Fill(OpenLargest(LargestMap()), 10);
    for (auto _ : state) benchmark::DoNotOptimize(Game::S().CurrentLevel->GetSaveDataObject());
    Game::S().IsChangingScenes = true;
}
BENCHMARK(RecordOfLevel)->Unit(benchmark::kMillisecond);

void TreeOfLevel(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    Fill(OpenLargest(LargestMap()), 10);
    SaveData_Level record = Game::S().CurrentLevel->GetSaveDataObject();
    for (auto _ : state) benchmark::DoNotOptimize(records::Export(record));
    Game::S().IsChangingScenes = true;
}
BENCHMARK(TreeOfLevel)->Unit(benchmark::kMillisecond);

/// The processor time of this thread; other programs on the machine don't count.
double WorkedMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

/// The longest frame during an autosave, compared with the longest of the others.
void AutosaveOfLevel(benchmark::State& state) {
    ResetEngine();
    SetLogToConsole(false);
    frameclock::SetFixedStep(1 / 60.0);
    background::SetInOrder(false);
    Fill(OpenLargest(LargestMap()), 10);
    Game::S().CurrentLevel->ID = "Level_7";
    Game::S().IsPlayingGame = true;
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    ZoSyncManager::SetEnabled(true);
    ZoSyncManager::CreateInstance(Make<ZoSyncManagerSQLite>());
    double longest = 0, usual = 0;
    auto frame = [](double& most, bool saves) {
        double begun = WorkedMilliseconds();
        if (saves) ZoSaveLoad::AutoSaveLevel();
        RunFrame(false);
        most = std::max(most, WorkedMilliseconds() - begun);
    };
    for (auto _ : state) {
        for (int i = 0; i < 30; ++i) frame(usual, false);
        int saves = ZoSaveLoad::S().saveCount;
        frame(longest, true);
        while (ZoSaveLoad::S().saveCount == saves || background::UnderWay()) frame(longest, false);
    }
    state.counters["saving ms"] = longest;
    state.counters["else ms"] = usual;
    Game::S().IsChangingScenes = true;
}
BENCHMARK(AutosaveOfLevel)->Unit(benchmark::kMillisecond);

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
}  // namespace
