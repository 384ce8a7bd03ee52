// What saving a camp costs the frames in which it happens; a worker writes it.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "engine/core/Frame.h"
#include "engine/core/MainThread.h"
#include "engine/core/Shared.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "save/store/ReplaceTask.h"

namespace {
constexpr int k_objects = 3000;

/// Each object with its kind, place, name and timers.
ZoSyncObject Camp() {
    ZoSyncObject camp;
    for (int i = 0; i < k_objects; ++i) {
        Json object = Json::MakeObject();
        for (int key = 1; key < 8; ++key) object.Set(std::to_string(key), Json(i * key));
        object.Set("8", Json("Life_Flower_" + std::to_string(i % 10)));
        camp.AddNew(i, std::move(object));
    }
    return camp;
}

void AutosaveOfACamp(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    background::SetInOrder(false);
    std::string folder = "/tmp/hallowfen-bench-save-" + std::to_string(getpid());
    Places::SetData(folder);
    Files::MakeFolder(folder);
    auto database = std::make_shared<SQLiteHelper>(folder + "/fc_db.db", true);
    auto writer = Make<ReplaceTask>(database);
    FileChanges camp{{"Level_Home", {FileChange::Tree, Camp(), {}}}};
    FileChanges one{{"Level_Home_stats", {FileChange::Text, {}, "{\"2\":1}"}}};
    double longest = 0;
    for (auto _ : state) {
        writer->Add(state.range(0) ? camp : one);
        while (!writer->IsIdle()) {
            double begin = Time::Reading();
            RunFrame(false);
            longest = std::max(longest, Time::Reading() - begin);
            state.PauseTiming();
            usleep(2000);  // the rest of the frame
            state.ResumeTiming();
        }
    }
    state.counters["longest frame, ms"] = longest * 1000;
    Files::Delete(folder);
}
BENCHMARK(AutosaveOfACamp)
    ->ArgName("whole camp")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(50)
    ->Unit(benchmark::kMicrosecond);
}  // namespace
