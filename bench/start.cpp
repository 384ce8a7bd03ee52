// The cost of each stage of the data load, and how long a player waits between Play and the
// first frame of the camp.
#include <benchmark/benchmark.h>

#include <map>

#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"

namespace {
struct Start {
    std::map<LoadScriptID, double> places;  // seconds
    double whole = 0;
};

/// Frames follow each other without pause, so that only the work counts. The first stage includes the
/// loader's scene and the copying of the tables.
Start Play() {
    SetLogToConsole(false);
    ResetEngine();
    std::string folder = "/tmp/hallowfen-bench-start";
    Files::Delete(folder);
    Places::SetData(folder);
    Places::SetPackage("build/package");
    background::SetInOrder(false);
    Start start;
    double begun = Time::Reading(), last = begun;
    Scenes::Load("Scene__GameLoader");
    auto node = Make<Object>();
    LoadScript::PlaceDone().Add({node.Get(), [&](LoadScriptID place) {
                                     start.places[place] = Time::Reading() - last;
                                     last = Time::Reading();
                                 }});
    while (Game::S().GameState != GameStateID::WorldMap) RunFrame();
    Game::LoadLevel("Level_Home");
    while (Game::S().GameState != GameStateID::InLevel) RunFrame();
    RunFrame();
    start.whole = Time::Reading() - begun;
    ResetEngine();
    Files::Delete(folder);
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
