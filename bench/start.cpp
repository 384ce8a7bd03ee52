// What each place of the data load costs, and how long a player waits between Play and the first frame of the
// camp.
#include <benchmark/benchmark.h>

#include <map>

#include "bench/main/GameStart.h"
#include "core/game/LoadScript.h"
#include "engine/core/Frame.h"
#include "engine/core/Shared.h"
#include "engine/core/Time.h"

namespace {
struct Start {
    std::map<LoadScriptID, double> places;  // seconds
    double whole = 0;
};

/// Frames follow each other at once, so that only the work counts. The first place has the loader's scene and
/// the copies of the tables before it.
Start Play() {
    OpenLogin("start");
    Start start;
    double begun = Time::Reading(), last = begun;
    auto node = Make<Object>();
    LoadScript::PlaceDone().Add({node.Get(), [&](LoadScriptID place) {
                                     start.places[place] = Time::Reading() - last;
                                     last = Time::Reading();
                                 }});
    PlayToTheMap();
    PlayLevel("Level_Home");
    RunFrame();
    start.whole = Time::Reading() - begun;
    ResetEngine();
    return start;
}

const Start& Measured() {
    static const Start start = Play();
    return start;
}

const bool areRegistered = [] {
    benchmark::RegisterBenchmark("FromPlayToTheCamp",
                                 [](benchmark::State& state) {
                                     for (auto _ : state) state.SetIterationTime(Measured().whole);
                                 })
        ->UseManualTime()
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
    for (const EnumInfo::Value& place : EnumInfoOf(LoadScriptID()).Values())
        benchmark::RegisterBenchmark(
            ("Place/" + place.name).c_str(),
            [=](benchmark::State& state) {
                auto found = Measured().places.find(LoadScriptID(place.value));
                for (auto _ : state)
                    state.SetIterationTime(found == Measured().places.end() ? 0 : found->second);
            })
            ->UseManualTime()
            ->Iterations(1)
            ->Unit(benchmark::kMillisecond);
    return true;
}();
}  // namespace
