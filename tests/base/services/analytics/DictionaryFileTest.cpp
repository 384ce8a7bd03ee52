#include "services/analytics/DictionaryFile.h"

#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "services/analytics/Util.h"

TEST(DictionaryFile, KeepsValuesOfAnyTypeUnlessItWasTamperedWith) {
    std::string path = Places::Data() + "/store", key(32, 'a'), vector(16, 'v');
    auto open = [&] { return DictionaryFile(path, Crypter(key, vector)); };
    DictionaryFile store = open();
    store.Set("share", 0.1f);
    store.Set("name", "Juniper");
    store.Set("seconds", int64_t(1) << 40);
    store.Set("isSent", true);
    store.Set("gone", 1);
    store.Remove("gone");
    store.Write();
    DictionaryFile read = open();
    EXPECT_EQ(read.Get<float>("share"), 0.1f);
    EXPECT_EQ(read.Get<std::string>("name"), "Juniper");
    EXPECT_EQ(read.GetLong("seconds"), int64_t(1) << 40);
    EXPECT_TRUE(read.Get<bool>("isSent"));
    EXPECT_FALSE(read.Has("gone"));
    EXPECT_EQ(read.GetLong("name", 7), 7) << "it isn't a number";
    EXPECT_EQ(read.Get<std::string>("gone", "none"), "none");
    Files::Write(path, Crypter(key, vector).encrypt(R"({"share": "9"})"));
    EXPECT_FALSE(open().Has("share")) << "it doesn't match its signature";
}

TEST(Util, DoesTheCollectorsArithmetic) {
    EXPECT_EQ(Util::SwapEndianness(0x12345678), 0x78563412u);
    EXPECT_EQ(Util::GetPositionForGridIndex(2, 1, {10, 20}, 4, 1), Vector2(22, 13));
    EXPECT_EQ(Util::GetMinForRange(5, 3), 4);
    EXPECT_EQ(Util::GetMaxForRange(5, 3), 6);
    EXPECT_EQ(Util::GetMinForRange(5, 4), 4);
    EXPECT_EQ(Util::GetMaxForRange(5, 4), 7);
}
