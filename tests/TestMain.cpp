#include <gtest/gtest.h>
#include <sys/time.h>
#include <unistd.h>

#include "Folders.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

/// The program ends when it has computed for so long; however busy the machine is. 0 for never.
void MayCompute(int seconds) {
    itimerval timer{.it_interval = {}, .it_value = {.tv_sec = seconds, .tv_usec = 0}};
    setitimer(ITIMER_PROF, &timer, nullptr);
}

/// Each test begins with a fresh engine that is stepped by hand, 60 frames a second, and an empty data
/// folder. One that never ends is ended with its program: the last line names it.
class FreshEngine : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        MayCompute(600);
        ResetEngine();
        Files::Delete(m_data);
        Places::SetData(m_data);
        background::SetInOrder(true);
        frameclock::SetFixedStep(1 / 60.0);
    }
    void OnTestEnd(const testing::TestInfo&) override {
        background::SetInOrder(true);  // else nothing waits for workers that still write
        ResetEngine();
        Files::Delete(m_data);
        MayCompute(0);
    }

    std::string m_data = testing::TempDir() + "hallowfen-test-" + std::to_string(getpid());
};

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    mainthread::Claim();
    SetLogToConsole(false);
    RegisterFolders();
    testing::UnitTest::GetInstance()->listeners().Append(new FreshEngine);
    return RUN_ALL_TESTS();
}
