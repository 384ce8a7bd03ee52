#pragma once
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <functional>
#include <thread>

#include "core/game/Game.h"
#include "devtools/Autoplayer.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/platform/App.h"
#include "engine/platform/Launch.h"
#include "engine/script/PlayScript.h"
#include "engine/templates/SceneLoader.h"
#include "ui/LevelCurtain.h"

// The whole game, played from its start by a task, and its slowest frames. Time is measured on the main
// thread's processor, so a busy machine matters little. But if a virtual machine is stopped for a while, that
// time counts: a frame that is slow in only one run was such a stop.

inline double ProcessorMilliseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

inline double Megabytes() {
    size_t pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// ---- The frames ----

inline constexpr size_t k_steps = size_t(FrameStep::Count);
inline constexpr std::array<const char*, k_steps> k_stepNames{
    "clock",       "events",    "scenes",  "start",  "dispatch",
    "tasks",       "interface", "update",  "tweens", "before the last update",
    "late update", "layout",    "destroy", "draw"};

struct FrameTimes {
    struct Slow {
        double milliseconds, second;
        std::string where, what;
    };
    std::vector<Slow> slowest;  // the worst first
    double login = 0, whole = 0;
    double longest = 0;  // of all frames, including loading screens
    int frames = 0, above8 = 0;

    std::array<double, k_steps> steps{}, inPlay{};  // of this frame; total during play
    double last = 0, leftOutSince = 0;
    std::string lines;  // log lines of this frame from the main thread
    std::thread::id mainThread;
    bool wasPlay = false;

    static FrameTimes& Get() {
        static FrameTimes times;
        return times;
    }
    void Mark(size_t step) {
        double now = ProcessorMilliseconds();
        steps[step] = now - last;
        last = now;
        if (step == k_steps - 1) EndFrame();
    }
    /// Loading screens don't count.
    static bool IsPlay() {
        Ref<LevelCurtain> curtain = LevelCurtain::Current();
        bool isLevel = Game::S().GameState == GameStateID::InLevel && !(curtain && curtain->IsClosed());
        return isLevel || Game::S().GameState == GameStateID::WorldMap;
    }
    /// The simulated player's own time is left out.
    void LeaveOut(bool begins) {
        double now = ProcessorMilliseconds();
        if (begins)
            leftOutSince = now;
        else
            last += now - leftOutSince;
    }
    void EndFrame() {
        double sum = 0;
        for (double each : steps) sum += each;
        longest = std::max(longest, sum);
        bool isPlay = IsPlay();
        if (isPlay && wasPlay) {
            ++frames;
            whole += sum;
            for (size_t i = 0; i < k_steps; ++i) inPlay[i] += steps[i];
            above8 += sum > 8;
            if (slowest.size() < 10 || sum > slowest.back().milliseconds) Keep(sum);
        }
        wasPlay = isPlay;
        lines.clear();
    }
    /// The average time that a frame spends on each step.
    std::string Steps() const {
        std::string text;
        for (size_t i = 0; i < k_steps; ++i)
            if (double each = inPlay[i] / std::max(frames, 1); each > 0.01)
                text += fmt::format("{} {:.2f}, ", k_stepNames[i], each);
        return text;
    }
    void Keep(double sum) {
        std::string what;
        for (size_t i = 0; i < k_steps; ++i)
            if (steps[i] > sum / 10) what += fmt::format("{} {:.1f}, ", k_stepNames[i], steps[i]);
        slowest.push_back({sum, Time::FrameClock(), Game::S().m_nextLevelID, what + "log: " + lines});
        std::ranges::sort(slowest, std::greater(), &Slow::milliseconds);
        if (slowest.size() > 10) slowest.pop_back();
    }

    template <size_t... step>
    void Watch(std::index_sequence<step...>) {
        (AddToFrame(FrameStep(step), [] { Get().Mark(step); }), ...);
    }
    void Reset() {
        slowest.clear();
        whole = longest = frames = above8 = 0;
        inPlay = {};
    }
    void Tell() const {
        std::puts("\nThe slowest frames:");
        for (const Slow& slow : slowest)
            std::printf("%5.1f ms  %6.1f s  %s: %s\n", slow.milliseconds, slow.second, slow.where.c_str(),
                        slow.what.substr(0, 400).c_str());
    }
    void Begin() {
        mainThread = std::this_thread::get_id();
        last = ProcessorMilliseconds();
        Watch(std::make_index_sequence<k_steps>());
        AddLogSink(
            [](void*, LogLevel, std::string_view text) {
                if (std::this_thread::get_id() == Get().mainThread) Get().lines += std::string(text) + "; ";
            },
            nullptr);
    }
};

/// Plays lines of a script.
inline Task<> DoLines(std::string lines) {
    auto script = Make<PlayScript>(std::move(lines), "out");
    co_await script->Play();
}

template <class Player>
Task<> PlayToEnd(Shared<Player> player, Task<> (Player::*plan)()) {
    Autoplayer::Searching().Add(+[](bool begins) { FrameTimes::Get().LeaveOut(begins); });
    try {
        co_await (player.Get()->*plan)();
        App::Quit();
    } catch (...) {
        std::puts(CurrentErrorText().c_str());
        App::Quit(1);
    }
}

/// Used by this process only. Deleted once no save is being written there.
struct PlayersFolder {
    const std::string path =
        std::filesystem::temp_directory_path() / ("hallowfen-bench-game-" + std::to_string(getpid()));
    ~PlayersFolder() {
        while (background::UnderWay() > 0) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        Files::Delete(path);
    }
};

/// Starts the game for a player, who follows the plan to its end. False if they got stuck.
template <class Player>
bool Visit(Task<> (Player::*plan)(), const std::string& data, int seed) {
    static std::function<void()> s_begin;
    s_begin = [plan] { PlayToEnd(Make<Player>(), plan).Forget(); };
    SetLogToConsole(false);
    [[maybe_unused]] static const bool isReady = [] {
        FrameTimes::Get().Begin();
        Scenes::BeforeFirst([] { s_begin(); });
        return true;
    }();
    std::vector<std::string> words{"game", "--headless", "--data", data, "--seed", std::to_string(seed)};
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    return RunApp(int(arguments.size()), arguments.data(), "Scene__AppLoader") == 0;
}

/// Starts the game for a new player, and prints the slowest frames. The player may return for more visits,
/// each with different random numbers.
template <class Player>
void PlayGame(benchmark::State& state, Task<> (Player::*plan)(), int visits = 1) {
    const PlayersFolder data;
    FrameTimes& times = FrameTimes::Get();
    times.Reset();
    for (auto _ : state)
        for (int visit = 1; visit <= visits; ++visit)
            if (!Visit(plan, data.path, visit)) return state.SkipWithError("the player got stuck");
    times.Tell();
    state.counters["ms to the login"] = times.login;  // of the first run
    state.counters["ms a frame"] = times.whole / std::max(times.frames, 1);
    state.counters["frames above 8 ms"] = times.above8;
}
