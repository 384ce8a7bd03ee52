// The cost of saving a large camp: the frames that are involved, and the bytes that reach the disk.
#include <benchmark/benchmark.h>
#include <time.h>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "tests/base/save/FaultyDisk.h"

namespace {
/// 3,000 objects of 25 values, by their guid.
ZoSyncObject Camp() {
    ZoSyncObject objects;
    for (int i = 0; i < 3000; ++i) {
        ZoSyncObject object;
        for (int key = 0; key < 20; ++key) object.SetValue(key, i * key);
        object.SetValue(20, "Flower_" + std::to_string(i % 40));
        for (int key = 21; key < 25; ++key) object.SetValue(key, float(i) / float(key));
        objects.SetValue(std::to_string(1'000'000'007LL * i), object);
    }
    ZoSyncObject camp;
    camp.SetValue(2, objects);
    return camp;
}

/// The processor time of this thread; other programs on the machine don't count.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

struct Saves {
    Saves() {
        static bool counts = FaultyDisk::Install();
        benchmark::DoNotOptimize(counts);
        SetLogToConsole(false);
        ResetEngine();
        folder = "/tmp/hallowfen-bench-save";
        Files::Delete(folder);
        Places::SetData(folder);
        background::SetInOrder(false);
        store = Make<ZoSyncManagerSQLite>();
        ZoSyncManager::SetEnabled(true);
        ZoSyncManager::CreateInstance(store);
        Save("Level_Home", Camp());
        Flush();
    }
    ~Saves() {
        while (background::UnderWay()) RunFrame();
        store = nullptr;
        ResetEngine();
        Files::Delete(folder);
    }
    void Save(const char* file, ZoSyncObject tree) {
        store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ReplaceFile(file, std::move(tree)));
    }
    /// Returns the longest frame, in seconds.
    double Flush() {
        double longest = 0;
        for (Task<bool> flush = store->FlushAsync(); !flush.IsDone();) {
            double begun = Worked();
            RunFrame();
            longest = std::max(longest, Worked() - begun);
        }
        return longest;
    }
    std::string folder;
    Shared<ZoSyncManagerSQLite> store;
};

/// Workers have already exported the records; this is the main thread's remaining work.
void AutosaveOfACamp(benchmark::State& state) {
    Saves saves;
    if (state.range(0)) DatabaseCheck::StartCheckDBWatchDog();
    double longest = 0;
    int64_t before = FaultyDisk::Written();
    for (auto _ : state) {
        state.PauseTiming();
        ZoSyncObject camp = Camp();  // shares nothing with the one that it replaces
        state.ResumeTiming();
        double begun = Worked();
        saves.Save("Level_Home", std::move(camp));
        double applied = Worked() - begun;
        longest = std::max({longest, applied, saves.Flush()});
    }
    state.counters["longest frame ms"] = longest * 1000;
    state.counters["bytes"] = double(FaultyDisk::Written() - before) / double(state.iterations());
}
BENCHMARK(AutosaveOfACamp)->ArgName("watched")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void SaveOfOneSmallFile(benchmark::State& state) {
    Saves saves;
    int64_t before = FaultyDisk::Written();
    for (auto _ : state) {
        ZoSyncObject settings;
        settings.SetValue(0, int(state.iterations()));
        saves.Save("_Settings", settings);
        saves.Flush();
    }
    state.counters["bytes"] = double(FaultyDisk::Written() - before) / double(state.iterations());
}
BENCHMARK(SaveOfOneSmallFile)->Unit(benchmark::kMillisecond);

void LoadACamp(benchmark::State& state) {
    Saves saves;
    for (auto _ : state)
        for (Task<bool> load = saves.store->LoadGameState(); !load.IsDone();) RunFrame();
}
BENCHMARK(LoadACamp)->Unit(benchmark::kMillisecond);
}  // namespace
