#pragma once
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <random>
#include <string>
#include <thread>
#include <vector>

/// What a player was promised, in a file that outlives the process. Before a change, the test notes the new
/// state, and afterwards that the player was told; from then on, no older state may be found again.
class Promises {
public:
    explicit Promises(std::string path) : m_path(std::move(path)) {
        std::ifstream file(m_path);
        for (std::string line; std::getline(file, line);)
            if (line == "kept")
                m_possible.erase(m_possible.begin(), m_possible.end() - 1);
            else
                m_possible.push_back(line);
    }
    /// One line. There is a first state before any promise.
    void Becomes(const std::string& state) { Add(state); }
    void Keep() { Add("kept"); }
    /// Whether this state may be found now, according to the notes made before this object was created.
    bool Allow(const std::string& state) const {
        return m_possible.empty() || std::ranges::count(m_possible, state) > 0;
    }
    /// Returns how many promises a file contains.
    static int Count(const std::string& path) {
        std::ifstream file(path);
        int count = 0;
        for (std::string line; std::getline(file, line);) count += line == "kept";
        return count;
    }

private:
    void Add(const std::string& line) { std::ofstream(m_path, std::ios::app) << line + "\n" << std::flush; }

    std::string m_path;
    std::vector<std::string> m_possible;
};

/// A disabled test of this program that plays in a separate process until it is killed. It
/// reports problems with `Fail`.
struct KilledProcess {
    // For the test that plays.
    static std::string Folder() { return getenv("HALLOWFEN_KILL_FOLDER"); }
    static unsigned Seed() { return unsigned(atoi(getenv("HALLOWFEN_KILL_SEED"))); }
    [[noreturn]] static void Fail(const std::string& why) {
        std::cerr << why << std::endl;
        _exit(2);
    }

    /// How often the killing test starts it: HALLOWFEN_KILLS=1000 takes longer.
    static int Count(int usual) {
        return getenv("HALLOWFEN_KILLS") ? atoi(getenv("HALLOWFEN_KILLS")) : usual;
    }

    /// Lets the test play with a folder until it has added up to `most` lines to the notes there. Its next
    /// step is interrupted at a random moment. Fails if it ended by itself.
    static void PlayAndKill(
        const std::string& test, const std::string& folder, const std::string& notes, std::mt19937& random,
        int most, const std::function<void()>& beforeKill = [] {}) {
        setenv("HALLOWFEN_KILL_FOLDER", folder.c_str(), true);
        setenv("HALLOWFEN_KILL_SEED", std::to_string(random()).c_str(), true);
        std::string filter = "--gtest_filter=" + test;
        const char* arguments[] = {"player", "--gtest_also_run_disabled_tests", filter.c_str(),
                                   "--gtest_brief=1", nullptr};
        std::ofstream(folder + "/" + notes, std::ios::app).close();
        std::ifstream deeds(folder + "/" + notes, std::ios::ate);
        pid_t player;
        ASSERT_EQ(
            posix_spawn(&player, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ),
            0);
        // However long that takes on a busy machine.
        for (int left = 1 + int(random() % unsigned(most)); left > 0 && !HasEnded(player);) {
            for (std::string line; std::getline(deeds, line);) --left;
            deeds.clear();
            Pause(1000);
        }
        Pause(random() % k_longestDeed);
        beforeKill();
        kill(player, SIGKILL);
        int status = 0;
        waitpid(player, &status, 0);
        // It couldn't clean up itself.
        std::filesystem::remove_all(testing::TempDir() + "hallowfen-test-" + std::to_string(player));
        ASSERT_TRUE(WIFSIGNALED(status)) << "the player exited without being killed: " << status;
    }

private:
    static constexpr unsigned k_longestDeed = 20'000;  // microseconds

    static void Pause(unsigned microseconds) {
        std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
    }
    static bool HasEnded(pid_t player) {
        siginfo_t info{};
        return waitid(P_PID, id_t(player), &info, WEXITED | WNOHANG | WNOWAIT) == 0 && info.si_pid == player;
    }
};
