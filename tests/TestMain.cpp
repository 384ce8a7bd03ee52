#include <gtest/gtest.h>
#include <sys/time.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <optional>
#include <regex>
#include <sstream>

#include "Folders.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

/// Ends the program when it has computed for that long, however busy the machine is. 0 means never.
void MayCompute(int seconds) {
    itimerval timer{.it_interval = {}, .it_value = {.tv_sec = seconds, .tv_usec = 0}};
    setitimer(ITIMER_PROF, &timer, nullptr);
}

/// Tests read files by their paths in the project. Editors start them in the program's folder, build/debug.
void EnterProject() {
    if (Files::IsFolder(Places::Package())) return;
    std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    std::filesystem::current_path(program.parent_path().parent_path().parent_path());
}

/// Shows the exceptions in a log. The game goes on after most of them, but one may be why a test failed.
void ShowExceptions(const std::string& log) {
    std::istringstream lines(log);
    // Written as "Error: PLACE: TYPE: TEXT". ZoExceptions are normal in tests without services.
    const std::regex exception(": (?!ZoException)[\\w:]+: ");
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with("Error: ") && std::regex_search(line, exception))
            std::fprintf(stderr, "%s\n", line.c_str());
}

/// Each test starts with a fresh engine that is stepped by hand, at 60 frames per second, and an empty data
/// folder. A test that never ends is stopped with its program; the last line names it.
class FreshEngine : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        MayCompute(600);
        ResetEngine();
        Files::Delete(m_data);
        Places::SetData(m_data);
        background::SetInOrder(true);
        frameclock::SetFixedStep(1 / 60.0);
        m_log.emplace();
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        if (test.result()->Failed()) ShowExceptions(m_log->Text());
        m_log.reset();
        background::SetInOrder(true);  // otherwise nothing waits for workers that are still writing
        ResetEngine();
        Files::Delete(m_data);
        MayCompute(0);
    }

    std::optional<LogCapture> m_log;
    std::string m_data = testing::TempDir() + "hallowfen-test-" + std::to_string(getpid());
};

int main(int argc, char** argv) {
    setenv("LC_ALL", "C.UTF-8", 1);  // otherwise the game would use the developer's language
    testing::InitGoogleTest(&argc, argv);
    EnterProject();
    mainthread::Claim();
    SetLogToConsole(false);
    RegisterFolders();
    testing::UnitTest::GetInstance()->listeners().Append(new FreshEngine);
    return RUN_ALL_TESTS();
}
