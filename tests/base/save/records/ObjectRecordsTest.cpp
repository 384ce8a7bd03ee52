#include "save/records/LevelRecords.h"
#include "tests/base/save/records/RecordTesting.h"

namespace {
SaveData_DrawnObject Chest() {
    SaveData_DrawnObject chest;
    chest.m_guid = 18446744073709551615u;
    chest.m_prefabName = "Chest_1";
    chest.m_exists_position = true;
    chest.m_position = {1.5f, -2, 3};
    chest.m_exists_tapsLeft = true;
    chest.m_tapsLeft = 2;
    chest.m_startingTaps = 5;
    chest.m_exists_deathTimer = true;
    chest.m_deathTimerData = {
        .m_timeLeft = 4, .m_originalTime = 9, .m_isRealTime = true, .m_endTime = 1700000000};
    chest.m_bringHomeType = BringHomeType::Purchase;
    chest.m_exists_alarmBonus = true;
    chest.m_alarmBonusId = "noon";
    chest.m_alarmBonusStartingTime = 77;
    chest.m_existsJackpot = true;
    chest.m_jackpotIndex = {3, 1, 2};
    chest.TapBehaviorSuccess = false;
    chest.TapLootLeftToDrop = 4;
    chest.m_lockMode = true;
    SaveData_DrawnObject inside;
    inside.m_guid = 8;
    inside.m_prefabName = "Flower_1";
    chest.m_exists_customLootBundle = true;
    // Things that were never on a board have no id yet.
    SaveData_DrawnObject fresh;
    fresh.m_prefabName = "Egg_1";
    chest.m_customLootData = {{"Seed_1", "Seed_2"}, {inside, fresh, fresh}, true};
    return chest;
}
}  // namespace

TEST(ObjectRecords, BothFormatsKeepEverything) {
    SaveData_DrawnObject chest = Chest();
    std::string text = Text(chest);
    EXPECT_NE(text.find(R"("0":"18446744073709551615")"), text.npos) << text;
    EXPECT_NE(text.find(R"("2":{"x":1.5,"y":-2,"z":3})"), text.npos) << text;
    EXPECT_NE(text.find(R"("42":{"0":3,"1":1,"2":2})"), text.npos) << text;
    EXPECT_NE(text.find(R"("34":{})"), text.npos) << text;
    SaveData_DrawnObject fromTree;
    records::Import(fromTree, *ZoSyncObject::ReadFromJson(text));
    EXPECT_EQ(Text(fromTree), text);
    EXPECT_EQ(fromTree.m_customLootData.m_instanceLoot.size(), 3u);
    EXPECT_FALSE(fromTree.m_TrashcanInfo);
    EXPECT_EQ(Text(FromBytes<SaveData_DrawnObject>(Bytes(chest))), text);
}

TEST(ObjectRecords, ADragonIsAtHomeWhereItLives) {
    SaveData_Monster dragon{.m_currentLevelID = "Level_1"};
    EXPECT_FALSE(dragon.IsAtHome());
    dragon.SetHomeAndCurrentIDsToBaseCamp();
    EXPECT_TRUE(dragon.IsAtHome());
    EXPECT_EQ(dragon.m_homeLevelID, "Level_Home");
}

TEST(ObjectRecords, InvalidCoordinatesAreSavedAsZero) {
    SaveData_DrawnObject object;
    object.m_exists_position = true;
    object.m_position = {NAN, 2, INFINITY};
    EXPECT_NE(Text(object).find(R"("2":{"x":0,"y":2,"z":0})"), std::string::npos) << Text(object);
    EXPECT_EQ(FromBytes<SaveData_DrawnObject>(Bytes(object)).m_position, Vector3(0, 2, 0));
}

TEST(ObjectRecords, MissingKeysAreZeroExceptForFieldsAddedLater) {
    SaveData_DrawnObject object;
    records::Import(
        object, *ZoSyncObject::ReadFromJson(R"({"0":"12","1":"Rock","10":{},"39":6,"22":"-4","21":"a"})"));
    EXPECT_EQ(object.m_guid, 12u);
    EXPECT_FALSE(object.m_exists_position || object.m_exists_tapsLeft || object.m_lockMode);
    EXPECT_EQ(object.m_bringHomeType, BringHomeType::None);
    EXPECT_TRUE(object.TapBehaviorSuccess);
    EXPECT_EQ(object.TapLootLeftToDrop, 0);
    EXPECT_EQ(object.m_alarmBonusStartingTime, 0);
    EXPECT_FALSE(object.m_exists_constructible) << "an empty record counts as none";
}

TEST(ObjectRecords, OlderFormatsAreRead) {
    // The common fields of all formats up to "dead when saved": an object with only a position.
    auto begin = [](int format) {
        ByteWriter bytes;
        bytes.Value(int32_t(format));
        bytes.Value(uint64_t(5));
        bytes.SevenBitText("Rock");
        bytes.Value(uint8_t(1));
        for (float part : {1.f, 2.f, 3.f}) bytes.Value(part);
        // Taps, recharge, paid, harvest, death, site, loot, spawns, label, dragon; once a list.
        bytes.Raw(std::string(format <= 2 ? 11 : 10, '\0'));
        return bytes;
    };
    for (auto [format, flag, text, type] : {std::tuple(1, false, "", BringHomeType::Level),
                                            {8, true, "", BringHomeType::EventBringHomeItem},
                                            {12, true, "final", BringHomeType::EventFinalReward},
                                            {14, false, "", BringHomeType::Purchase}}) {
        SCOPED_TRACE(format);
        ByteWriter bytes = begin(format);
        bytes.Raw(std::string(1, '\0'));  // nexus
        bytes.Value(7.5f);                // hit points
        bytes.Raw(std::string(3, '\0'));  // strength, home, carried
        if (format >= 2) bytes.Value(uint8_t(1));
        if (format >= 4) bytes.Value(uint8_t(0));
        if (format >= 5) bytes.Raw(std::string("\2\0\0\0\1\0\0\0\1", 9));
        if (format >= 6) bytes.Raw(std::string(12, '\0'));
        if (format >= 7) bytes.Value(uint8_t(format < 14 ? flag : int(type)));
        if (format >= 8) bytes.Value(uint8_t(0));
        if (format >= 9) bytes.Value(int32_t(3));
        if (format >= 10 && format < 14) bytes.SevenBitText(text);
        if (format >= 11) bytes.Value(int64_t(11));
        if (format >= 12) bytes.Value(int64_t(12));
        if (format >= 13) bytes.Value(uint8_t(0));
        auto object = FromBytes<SaveData_DrawnObject>(bytes.Bytes());
        EXPECT_EQ(object.m_hp, 7.5f);
        EXPECT_EQ(object.m_bringHomeType, type);
        EXPECT_EQ(object.m_wasDeadWhenSaved, format >= 2);
        EXPECT_EQ(object.m_widthInTiles, format >= 5 ? 2 : 0);
        EXPECT_EQ(object.m_giftItemId, format >= 12 ? 12 : 0);
        EXPECT_TRUE(object.TapBehaviorSuccess);
    }
}

TEST(ObjectRecords, DamagedAndNewerOnesAreRefused) {
    std::string bytes = Bytes(Chest());
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THROW(FromBytes<SaveData_DrawnObject>(std::string_view(bytes).substr(0, length)), Error)
            << length;
    bytes[0] = SaveData_DrawnObject::Format + 1;
    try {
        FromBytes<SaveData_DrawnObject>(bytes);
        FAIL();
    } catch (const InvalidSaveDataFormat& error) {
        EXPECT_STREQ(error.what(), "SaveData_DrawnObject");
    }

    // A faked save of chests in chests must not use up the stack.
    SaveData_DrawnObject deep;
    for (int i = 0; i < 60; ++i) {
        SaveData_DrawnObject around;
        around.m_prefabName = "Chest_1";
        around.m_exists_customLootBundle = true;
        around.m_customLootData.m_instanceLoot = {std::move(deep)};
        deep = std::move(around);
    }
    EXPECT_THROW(FromBytes<SaveData_DrawnObject>(Bytes(deep)), FormatError);

    SaveData_LootBundle loot{{"Seed"}, std::vector<SaveData_DrawnObject>(2), false};
    loot.m_instanceLoot[0].m_prefabName = "Rock";
    EXPECT_EQ(FromBytes<SaveData_LootBundle>(Bytes(loot)).m_instanceLoot.size(), 1u)
        << "objects without a name are dropped";
}
