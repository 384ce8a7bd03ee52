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

/// What a player was promised, in a file that outlives his process. Whoever changes something notes what it
/// is to become, and after that, that the player was told; from then on nothing older may be found again.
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
    /// One line. There is a first one before any promise.
    void Becomes(const std::string& state) { Add(state); }
    void Keep() { Add("kept"); }
    /// Whether this can be what is found now, by what was noted before this object was made.
    bool Allow(const std::string& state) const {
        return m_possible.empty() || std::ranges::count(m_possible, state) > 0;
    }
    /// How many promises a file holds.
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

/// A disabled test of this program that plays in a process of its own until it is killed. What it finds wrong
/// it tells with `Fail`.
struct KilledProcess {
    // For the one that plays.
    static std::string Folder() { return getenv("HALLOWFEN_KILL_FOLDER"); }
    static unsigned Seed() { return unsigned(atoi(getenv("HALLOWFEN_KILL_SEED"))); }
    [[noreturn]] static void Fail(const std::string& why) {
        std::cerr << why << std::endl;
        _exit(2);
    }

    /// How often the test with the kills lets it play: HALLOWFEN_KILLS=1000 takes longer.
    static int Count(int usual) {
        return getenv("HALLOWFEN_KILLS") ? atoi(getenv("HALLOWFEN_KILLS")) : usual;
    }

    /// Returns once the process has computed for so many microseconds: a busy machine takes longer for it.
    static void LetRun(pid_t player, unsigned microseconds) {
        clockid_t clock;
        if (clock_getcpuclockid(player, &clock) != 0) return;
        auto computed = [&] {
            timespec time{};
            clock_gettime(clock, &time);
            return time.tv_sec * 1e6 + double(time.tv_nsec) / 1e3;
        };
        for (double end = computed() + microseconds; computed() < end && !HasEnded(player);)
            std::this_thread::sleep_for(std::chrono::microseconds(200));
    }

    /// Lets the test play with a folder, and kills it at a random moment after it has written something into
    /// the file of notes there, or so many signs. Fails when it ended by itself.
    static void PlayAndKill(
        const std::string& test, const std::string& folder, const std::string& notes, std::mt19937& random,
        int longest = 300'000 /* microseconds */, const std::function<void()>& beforeKill = [] {},
        unsigned signs = 1) {
        setenv("HALLOWFEN_KILL_FOLDER", folder.c_str(), true);
        setenv("HALLOWFEN_KILL_SEED", std::to_string(random()).c_str(), true);
        std::string filter = "--gtest_filter=" + test;
        const char* arguments[] = {"player", "--gtest_also_run_disabled_tests", filter.c_str(),
                                   "--gtest_brief=1", nullptr};
        uintmax_t before = SizeOf(folder + "/" + notes);
        pid_t player;
        ASSERT_EQ(
            posix_spawn(&player, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ),
            0);
        auto hasWritten = [&] { return SizeOf(folder + "/" + notes) >= before + signs; };
        // A busy machine may take long to come so far.
        for (int wait = 0; wait < 30'000 && !hasWritten() && !HasEnded(player); ++wait)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_TRUE(hasWritten() || HasEnded(player)) << "the player does nothing";
        LetRun(player, random() % unsigned(longest));
        beforeKill();
        kill(player, SIGKILL);
        int status = 0;
        waitpid(player, &status, 0);
        // It couldn't clean up.
        std::filesystem::remove_all(testing::TempDir() + "hallowfen-test-" + std::to_string(player));
        ASSERT_TRUE(WIFSIGNALED(status)) << "the player ended by itself: " << status;
    }

private:
    static uintmax_t SizeOf(const std::string& path) {
        std::error_code missing;
        uintmax_t size = std::filesystem::file_size(path, missing);
        return missing ? 0 : size;
    }
    static bool HasEnded(pid_t player) {
        siginfo_t info{};
        return waitid(P_PID, id_t(player), &info, WEXITED | WNOHANG | WNOWAIT) == 0 && info.si_pid == player;
    }
};
