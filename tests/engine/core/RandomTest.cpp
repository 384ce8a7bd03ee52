#include <gtest/gtest.h>

#include <set>

#include "engine/core/EngineRandom.h"
#include "engine/core/Errors.h"

TEST(EngineRandom, KeepsToItsBoundsAndItsSeed) {
    EngineRandom::Seed(5);
    std::set<int> seen;
    for (int i = 0; i < 1000; ++i) seen.insert(EngineRandom::Int(-2, 3));
    EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1, 2}));
    float least = 9, most = -9;
    for (int i = 0; i < 10000; ++i) {
        float number = EngineRandom::Float(-1, 2);
        least = std::min(least, number);
        most = std::max(most, number);
    }
    EXPECT_GE(least, -1);
    EXPECT_LT(least, -0.99f);
    EXPECT_LE(most, 2);
    EXPECT_GT(most, 1.99f);
    int whole = EngineRandom::Int(INT32_MIN, INT32_MAX);
    EngineRandom::Seed(7);
    int first = EngineRandom::Int(0, 1 << 30);
    EngineRandom::Seed(7);
    EXPECT_EQ(EngineRandom::Int(0, 1 << 30), first);
    EXPECT_NE(whole, INT32_MAX);
    EXPECT_THROW(EngineRandom::Int(3, 3), RangeError);
}
