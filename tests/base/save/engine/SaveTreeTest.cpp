/*
 * Checks the tree that save records are kept in: its JSON text, value conversions, copies,
 * patches, nested inserts and numbered lists, and the reader for older binary values. Most tests
 * fill a tree by SetValue or ReadFromJson, act on it, and compare the whole WriteToJson text, so
 * key order and number format count as much as content. Where a copy is taken first, it is
 * compared again afterwards to show that changes stay in one tree.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "save/engine/ZoBinaryReader.h"
#include "save/engine/ZoSyncUtils.h"

TEST(SaveTree, TextIsExactAndReadsBack) {
    ZoSyncObject part;
    part.SetValue("x", 0.00001f);
    ZoSyncObject tree;
    tree.SetValue(7, -5);
    tree.SetValue("7", 8);  // the same key, in the same place
    tree.SetValue(1, UINT64_MAX);
    tree.SetValue(2, 1e8f);  // a float has fewer reliable digits than a double
    tree.SetValue(3, 1e8);
    tree.SetValue(4, "\"\\\n\x01é😀");
    tree.SetValue(5, part);
    tree.SetValue(6, SyncValue());
    tree.SetValue("flag", true);
    tree.SetValue("list", SyncValue::List{1, "a"});
    std::string text =
        R"({"7":8,"1":18446744073709551615,"2":1E+08,"3":100000000,"4":"\"\\\n\u0001\u00e9\ud83d\ude00",)"
        R"("5":{"x":1E-05},"6":null,"flag":true,"list":[1,"a"]})";
    EXPECT_EQ(tree.WriteToJson(), text);
    std::optional<ZoSyncObject> read = ZoSyncObject::ReadFromJson(text);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->GetULong(1), UINT64_MAX);
    EXPECT_EQ(read->GetString(4), tree.GetString(4));
    EXPECT_EQ(read->GetSyncObject(5).GetFloat("x"), 0.00001f);

    LogCapture log;
    // A list and a bare number are valid JSON but still rejected, because the root has to be an
    // object.
    for (const char* broken : {"", "{", "[1]", "5", "{\"a\":1"})
        EXPECT_FALSE(ZoSyncObject::ReadFromJson(broken));
    EXPECT_TRUE(log.Has("Failed to read from json: [1]"));
}

TEST(SaveTree, InvalidNumbersLeaveTheFileReadable) {
    ZoSyncObject tree;
    tree.SetValue("a", INFINITY);
    tree.SetValue("b", SyncValue::List{double(NAN)});
    EXPECT_EQ(tree.WriteToJson(), R"({"a":null,"b":[null]})");
}

TEST(SaveTree, GettersConvertTheWayRecordsExpect) {
    ZoSyncObject tree;
    tree.SetValue("two and a half", 2.5);
    tree.SetValue("three and a half", 3.5);
    tree.SetValue("text", "12");
    tree.SetValue("one", 1);
    tree.SetValue("large", 1LL << 40);
    tree.SetValue("null", SyncValue());
    tree.SetValue("word", "word");
    // Halves round to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. GetLong doesn't round
    // such a value; it gives 0.
    EXPECT_EQ(tree.GetInt("two and a half"), 2);
    EXPECT_EQ(tree.GetInt("three and a half"), 4);
    EXPECT_EQ(tree.GetLong("two and a half"), 0);
    EXPECT_EQ(tree.GetInt("text"), 12);
    EXPECT_EQ(tree.GetLong("text"), 12);
    EXPECT_EQ(tree.GetString("one"), "1");
    EXPECT_TRUE(tree.GetValue<bool>("one"));
    EXPECT_EQ(tree.GetLong("large"), 1LL << 40);
    EXPECT_EQ(tree.GetInt("null") + tree.GetInt("missing"), 0);
    EXPECT_FALSE(tree.GetBool("missing"));
    EXPECT_EQ(tree.GetValueOrDefault("missing", 5), 5);
    // GetBool is strict about the stored type, whereas GetValue<bool> above turned the same 1 into
    // true.
    EXPECT_THROW(tree.GetBool("one"), FormatError);
    // 2^40 doesn't fit an int, and throwing keeps a cut-off number out of a record.
    EXPECT_THROW(tree.GetInt("large"), FormatError);
    EXPECT_THROW(tree.GetInt("word"), FormatError);
    LogCapture log;
    EXPECT_TRUE(tree.GetSyncObject("one").IsEmpty());
    EXPECT_TRUE(log.Has("invalid nested object"));
}

TEST(SaveTree, CopiesDontFollowLaterChanges) {
    ZoSyncObject part, tree;
    part.SetValue("a", 1);
    tree.SetValue("part", part);
    ZoSyncObject before = tree;
    part.SetValue("a", 2);
    EXPECT_EQ(tree.GetSyncObject("part").GetInt("a"), 1);
    tree.SetValue("part", part);
    EXPECT_EQ(before.WriteToJson(), R"({"part":{"a":1}})");

    // Many keys are found through a table, which a copy has, too.
    for (int i = 0; i < 1000; ++i) tree.SetValue(i, i);
    ZoSyncObject copy = tree;
    for (int i = 0; i < 1000; ++i) copy.SetValue(i, -i);
    EXPECT_EQ(copy.GetCount(), 1001);
    // The copy holds -i and the tree i, so the sum is 0. With a shared table both would hold -7
    // for key 7, and the sum would be -14.
    for (int i = 0; i < 1000; ++i) ASSERT_EQ(copy.GetInt(i) + tree.GetInt(i), 0);
    EXPECT_FALSE(copy.HasKey(1000));
}

TEST(SaveTree, PatchesMergeAndCanEmptyParts) {
    auto patched = [](const char* tree, const char* patch) {
        ZoSyncObject result = *ZoSyncObject::ReadFromJson(tree);
        result.ApplyPatch(*ZoSyncObject::ReadFromJson(patch));
        return result.WriteToJson();
    };
    // A null in a patch is stored as null and doesn't remove the key. Keys that the patch doesn't
    // name, such as "d", stay.
    EXPECT_EQ(patched(R"({"a":1,"b":{"c":2,"d":3}})", R"({"b":{"c":null},"e":{"f":4}})"),
              R"({"a":1,"b":{"c":null,"d":3},"e":{"f":4}})");
    // An empty object empties the part it names instead of merging nothing into it; the next check
    // shows the same at the root.
    EXPECT_EQ(patched(R"({"a":1,"b":{"c":2}})", R"({"b":{}})"), R"({"a":1,"b":{}})");
    EXPECT_EQ(patched(R"({"a":1})", "{}"), "{}");
}

TEST(SaveTree, ValuesCanBeInsertedAtNestedPaths) {
    ZoSyncObject tree = *ZoSyncObject::ReadFromJson(R"({"1":{"2":{"a":1}},"3":4})");
    ZoSyncObject before = tree;
    // The last step of a path is the key to set, and the steps before it lead there. Missing parts
    // on the way, like 8 below, are created; an empty path changes nothing.
    tree.InsertValue(5, std::vector{1, 2, 7});
    tree.InsertValue("new", std::vector{8, 9});
    tree.InsertValue(6, std::vector{3});
    tree.InsertValue(0, {});
    EXPECT_EQ(tree.WriteToJson(), R"({"1":{"2":{"a":1,"7":5}},"3":6,"8":{"9":"new"}})");
    // The insert went two levels deep, yet the earlier copy is unchanged, so nested parts must not
    // be altered in place while a copy shares them.
    EXPECT_EQ(before.WriteToJson(), R"({"1":{"2":{"a":1}},"3":4})");
    EXPECT_EQ(before.GetStrings().back(), "4");
}

namespace {
struct Point {
    static constexpr int Format = 1;
    int x = 0;
    void Describe(auto& a) { a(x, {0}); }
};
}  // namespace

TEST(SaveTree, ListsAreNumberedFromZero) {
    ZoSyncObject tree;
    tree.SetValue(0, ZoSyncUtils::SerializeList(List<uint64_t>{UINT64_MAX, 2}));
    tree.SetValue(1, ZoSyncUtils::SerializeSyncObjectList(List<Point>{{3}, {4}}));
    tree = *ZoSyncObject::ReadFromJson(tree.WriteToJson());
    EXPECT_EQ(tree.WriteToJson(), R"({"0":{"0":18446744073709551615,"1":2},"1":{"0":{"0":3},"1":{"0":4}}})");
    EXPECT_EQ(ZoSyncUtils::TryDeserializeList<uint64_t>(tree, 0), (List<uint64_t>{UINT64_MAX, 2}));
    EXPECT_EQ(ZoSyncUtils::TryDeserializeSaveDataList<Point>(tree, 1)[1].x, 4);
    EXPECT_EQ(ZoSyncUtils::TryDeserializeSyncObjectList(tree, 1)[0].GetInt(0), 3);
    EXPECT_TRUE(ZoSyncUtils::TryDeserializeList<int>(tree, 2).IsEmpty());
    // As many as there are values, whatever their keys are.
    tree = *ZoSyncObject::ReadFromJson(R"({"0":{"0":5,"2":6}})");
    // Two values make a list of length 2, which is read from keys 0 and 1. Key 1 is absent and
    // gives 0, and the 6 under key 2 is not reached.
    EXPECT_EQ(ZoSyncUtils::TryDeserializeList<int>(tree, 0), (List<int>{5, 0}));
}

TEST(SaveTree, OldBinaryValuesAreRead) {
    using namespace std::string_literals;
    std::string longText(200, 'x');
    // In order: the int 48, a bool, a string whose length 200 takes two bytes (0x48 + 1 * 128), a
    // list of two ints, and a list that claims 0x7FFFFFFF entries. Numbers have their lowest byte
    // first.
    std::string bytes =
        "\x30\0\0\0\x05\xC8\x01"s + longText + "\x01\x02\0\0\0\x01\0\0\0\x02\0\0\0"s + "\0\xFF\xFF\xFF\x7F"s;
    ZoBinaryReader values(bytes);
    EXPECT_THROW(BinarySerializationCheck::CheckBinaryFormat(values, 47, "SaveData_PlayerData"),
                 InvalidSaveDataFormat);
    // The check only peeks at the format number, which is why the first Read below still returns
    // 48.
    EXPECT_NO_THROW(BinarySerializationCheck::CheckBinaryFormat(values, 48, "SaveData_PlayerData"));
    EXPECT_EQ(values.Read<int>(), 48);
    EXPECT_TRUE(values.Read<bool>());
    EXPECT_EQ(values.Read<std::string>(), longText);
    EXPECT_EQ(values.ReadList<int>(), (List<int>{1, 2}));
    EXPECT_THROW(values.ReadList<int>(), UnderflowError);  // two billion numbers in no bytes
    EXPECT_THROW(values.Read<int>(), UnderflowError);
}
