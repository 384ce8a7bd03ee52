#include <gtest/gtest.h>

#include "devtools/DEBUG.h"
#include "devtools/LowFramerateSimulator.h"
#include "devtools/SelfTests.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"

TEST(DeveloperTools, TheGameFindsWhatItsSavesRestOnSound) {
    LogCapture log;
    EXPECT_TRUE(RunSelfTests()) << log.Text();
}

TEST(DeveloperTools, FramesTakeMoreWorkUntilTheyAreAsSlowAsWanted) {
    Ref<LowFramerateSimulator> simulator = Node::Create("Slow")->AddComponent<LowFramerateSimulator>();
    auto after = [&](float frameRate) {
        simulator->Measure(1 / frameRate);
        return simulator->WasterLoops();
    };
    EXPECT_EQ(after(60), 10000);
    EXPECT_EQ(after(6), 20000);
    EXPECT_EQ(after(5.1f), 20000) << "near enough";
    EXPECT_EQ(after(3), 10000);
    EXPECT_EQ(after(3), 0);
    EXPECT_EQ(after(3), 0);
}
