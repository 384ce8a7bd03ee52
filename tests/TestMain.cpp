#include <gtest/gtest.h>

#include "Folders.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"

/// Each test begins with a fresh engine that is stepped by hand, 60 frames a second.
class FreshEngine : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        ResetEngine();
        background::SetInOrder(true);
        frameclock::SetFixedStep(1 / 60.0);
    }
    void OnTestEnd(const testing::TestInfo&) override { ResetEngine(); }
};

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    mainthread::Claim();
    SetLogToConsole(false);
    RegisterFolders();
    testing::UnitTest::GetInstance()->listeners().Append(new FreshEngine);
    return RUN_ALL_TESTS();
}
