#include "save/engine/ZoSyncObject.h"

#include <gtest/gtest.h>

#include <limits>

namespace {
ZoSyncObject Tree(const char* json) {
    return ZoSyncObject::ReadFromJson(json).value();
}
}  // namespace

TEST(ZoSyncObject, GivesEachValueInEachType) {
    struct Case {
        const char* stored;
        int whole;
        float number;
        int64_t wide;
        bool truth;
        const char* text;
    } cases[] = {
        {"null", 0, 0, 0, false, ""},
        {"7", 7, 7, 7, true, "7"},
        {"-3000000000", std::numeric_limits<int>::min(), -3e9f, -3000000000, true, "-3000000000"},
        {"2.5", 2, 2.5f, 0, true, "2.5"},
        {"3.5", 4, 3.5f, 0, true, "3.5"},
        {"1E-05", 0, 1e-5f, 0, true, "1E-05"},
        {"\"12\"", 12, 12, 12, false, "12"},
        {"true", 1, 1, 0, true, "True"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.stored);
        std::string json = std::string("{\"5\":") + each.stored + "}";
        ZoSyncObject tree = Tree(json.c_str());
        EXPECT_EQ(tree.GetInt(5), each.whole);
        EXPECT_EQ(tree.GetFloat(5), each.number);
        EXPECT_EQ(tree.GetLong("5"), each.wide);
        EXPECT_EQ(tree.GetBool(5), each.truth);
        EXPECT_EQ(tree.GetString(5), each.text);
        EXPECT_EQ(tree.WriteToJson(), json);
    }
    EXPECT_EQ(Tree(R"({"1":18446744073709551615})").GetULong(1), std::numeric_limits<uint64_t>::max());
    EXPECT_FALSE(ZoSyncObject::ReadFromJson("[1]"));
    EXPECT_FALSE(ZoSyncObject::ReadFromJson("{\"1\":"));
}

TEST(ZoSyncObject, CopiesPartWhenOneChanges) {
    ZoSyncObject first = Tree(R"({"1":{"2":3}})"), second = first;
    ZoSyncObject part = second.GetSyncObject(1);
    part.SetValue(2, Json(4));
    second.SetValue(1, part);
    EXPECT_EQ(first.WriteToJson(), R"({"1":{"2":3}})");
    EXPECT_EQ(second.WriteToJson(), R"({"1":{"2":4}})");
}

TEST(ZoSyncObject, Patches) {
    struct {
        const char *before, *patch, *after;
    } cases[] = {
        {R"({"1":{"2":3},"4":5})", R"({"1":{"6":7},"4":null})", R"({"1":{"2":3,"6":7},"4":null})"},
        {R"({"1":{"2":3},"4":5})", R"({"1":{}})", R"({"1":{},"4":5})"},
        {R"({"1":{"2":3},"4":5})", "{}", "{}"},
        {R"({"1":2})", R"({"1":{"3":4},"5":{"6":7}})", R"({"1":{"3":4},"5":{"6":7}})"},
    };
    for (auto& each : cases) {
        ZoSyncObject tree = Tree(each.before);
        tree.ApplyPatch(Tree(each.patch));
        EXPECT_EQ(tree.WriteToJson(), each.after) << each.patch;
    }
}
