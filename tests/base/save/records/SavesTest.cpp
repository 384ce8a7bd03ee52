#include <set>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/text/Codecs.h"
#include "engine/text/DateTime.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/EventRecords.h"
#include "save/records/FeatureRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/OwnedMonstersRecord.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"
#include "save/records/SettingsRecord.h"
#include "save/records/TakeHomeRecords.h"
#include "save/records/WalletRecord.h"
#include "save/records/WorldMapRecord.h"
#include "save/store/SaveDataConvert.h"
#include "tests/base/save/records/RecordTesting.h"

namespace {
/// Whether this is the place of a record's own format, which each new field raises.
bool IsFormat(const std::string& path) {
    static const std::set<std::string> formats{"_playerData/93", "_Settings/38", "OrbMachineSettings/5"};
    return formats.contains(path) || path.ends_with("/-1");
}
/// Returns the parts of a tree that differ from another, or are missing there.
std::string Lost(const ZoSyncObject& tree, const ZoSyncObject& other, const std::string& path) {
    std::string lost;
    for (const std::string& key : other.GetKeys()) {
        std::string at = path + "/" + key;
        if (IsFormat(at)) continue;
        if (other.Find(key)->Tree())
            lost += Lost(tree.GetSyncObject(key), other.GetSyncObject(key), at);
        else if (tree.GetString(key) != other.GetString(key))
            lost += at + " is " + tree.GetString(key) + ", not " + other.GetString(key) + "\n";
    }
    return lost;
}
/// A record with a new field.
struct Grown {
    static constexpr int Format = 2;
    int first = 7;
    bool isOn = true;
    void Describe(auto& a) {
        a(first, {.key = 0, .orZero = true});
        a(isOn, {.key = 1, .since = 2});
    }
};
}  // namespace

TEST(Saves, NewFieldsGetTheirDefaultInOlderOnes) {
    EXPECT_TRUE(FromText<Grown>(R"({"0": 3})").isOn);
    EXPECT_TRUE(Aged(Grown{.isOn = false}, 1).isOn);
    EXPECT_FALSE(FromText<Grown>(R"({"1": false})").isOn);
    EXPECT_EQ(FromText<Grown>("{}").first, 0);
}

// "saves.txt" has a save of each kind with all fields that existed: the file's id, the tree, the binary form.
// Players have such saves, so nothing in it may change, and new fields aren't added to it.
TEST(Saves, StayReadableForEver) {
    std::istringstream saves(Files::Read("tests/base/save/records/saves.txt"));
    int count = 0;
    for (std::string file, json, bytes; std::getline(saves, file); ++count) {
        SCOPED_TRACE(file);
        std::getline(saves, json);
        std::getline(saves, bytes);
        const SaveFileKind& kind = SaveFileKind::Of(file);
        ZoSyncObject tree = *ZoSyncObject::ReadFromJson(json);
        EXPECT_EQ(Lost(kind.toTree(*FromBase64(bytes)), tree, file), "");
        EXPECT_EQ(Lost(kind.toTree(kind.toBytes(tree)), tree, file), "");
    }
    EXPECT_EQ(count, 21);
}

TEST(Saves, OlderBinaryFormsGetDefaultsForMissingFields) {
    SaveData_Settings settings;
    settings.m_tapConfirmOn = true;
    settings.m_wormholeConfirm = settings.m_blackHoleConfirm = false;
    for (int format : {1, 3, 25, 28}) {
        SaveData_Settings old = Aged(settings, format);
        EXPECT_EQ(old.m_performanceVsBatteryRatio, format < 2 ? 1 : 0);
        EXPECT_EQ(old.m_tapConfirmOn, format >= 3);
        EXPECT_EQ(old.m_campAutonomyOn, format < 4);
        EXPECT_EQ(old.m_wormholeConfirm && old.m_blackHoleConfirm, format < 28) << format;
    }

    SaveData_PlayerData player;
    player._orb_settings = 0;
    player.m_HighestLevelId = 5;
    player.m_CrackSingleBubble = true;
    for (auto [format, orbs] : {std::pair(32, 24), {33, 24}, {46, 8}, {47, 0}}) {
        SaveData_PlayerData old = Aged(player, format);
        EXPECT_EQ(int(old._orb_settings), orbs) << format;
        EXPECT_EQ(old.m_HighestLevelId, format < 33 ? 0 : 5);
        EXPECT_TRUE(old.m_CrackSingleBubble);
    }

    SaveData_InnerMetrics metrics;
    metrics.DollarsSpent = 9;
    EXPECT_EQ(Aged(metrics, 4).DollarsSpentVerified, 0);
    EXPECT_EQ(Aged(metrics, 5).DollarsSpentVerified, 4);

    SaveData_LevelStats stats{.m_timesWonSinceLastReward = 3, .m_timesExitedWithoutEnd = 7, .m_eventID = "e"};
    for (int format : {3, 5}) {
        SaveData_LevelStats old = Aged(stats, format);
        EXPECT_EQ(old.m_timesWonSinceLastReward, 3);
        EXPECT_EQ(old.m_timesExitedWithoutEnd, format < 4 ? 1 : 7);
        EXPECT_EQ(old.m_eventID, format < 5 ? "" : "e");
    }
    for (int format : {1, 2}) {  // these had a list of texts, and its sum
        ByteWriter bytes;
        for (int value : {format, 4, 5, 3, 100}) bytes.Value(int32_t(value));
        bytes.Value(60.f);
        bytes.Value(uint8_t(0));
        bytes.Value(int32_t(1));
        bytes.SevenBitText("reward");
        bytes.Value(int32_t(1));
        if (format == 2) bytes.Raw(std::string("\2\0\0\0\1\0\0\0", 8));
        auto old = FromBytes<SaveData_LevelStats>(bytes.Bytes());
        EXPECT_EQ(old.m_timesWon, 4);
        EXPECT_EQ(old.m_timesWonSinceLastReward, format < 2 ? 0 : 2);
        EXPECT_EQ(old.m_timesExitedWithoutEnd, 1);
    }

    EXPECT_EQ(Aged(SaveData_HomeStats{.m_starsEarned = 2, .m_homeSleepDiscount = 9}, 1).m_homeSleepDiscount,
              1);
    EXPECT_EQ(Aged(SaveData_OrbMachineSettings{.m_makeSetting = 1}, 1).m_makeSetting, 1 + 256 + 512);
    EXPECT_EQ(Aged(SaveData_Event{.m_eventId = "e", .m_eventName = "n", .spinTime = 3}, 2).m_eventName, "n");
    EXPECT_EQ(Aged(SaveData_Event_Challenge{.m_cumulativeScore = 8}, 1).m_cumulativeScore, -1);
    SaveData_Monster dragon{.m_name = "Anna", .MonsterStatus = MonsterStateID::Sleep, .TargetUdid = 5};
    EXPECT_EQ(Text(Aged(dragon, 2)), Text(SaveData_Monster{.m_name = "Anna"}));

    ByteWriter farm;  // whose dragon is working
    farm.Value(int32_t(1));
    farm.SevenBitText("work");
    farm.SevenBitText("quest");
    farm.Value(uint8_t(1));
    farm.Value(int64_t(99));
    farm.Value(uint64_t(7));
    auto worker = FromBytes<SaveData_WorkerBar>(farm.Bytes());
    EXPECT_EQ(worker.m_WorkStatus, SaveData_WorkerBar::k_working);
    EXPECT_EQ(worker.m_MonsterGuid, 7u);
}

TEST(Saves, WorldMapsWithTheExtraMarkOfOlderGamesCanBeRead) {
    using namespace std::string_literals;
    auto unpacked = [](const std::string& bytes) {
        ByteWriter save;
        for (const std::string& part : {"_WorldMap"s, bytes}) {
            save.Value(int32_t(part.size()));
            save.Raw(part);
        }
        return SaveDataConvert::Unpack(PackLz4(save.Bytes())).at(0).value;
    };
    SaveData_Map_World map{SaveData_Camera{{1, 2, 3}, 4}, "A"};
    std::string bytes = Bytes(map), format = bytes.substr(0, 4), camera = bytes.substr(4, 20);
    EXPECT_EQ(camera.substr(0, 4), "\1\0\0\0"s) << "the version of the format";
    EXPECT_EQ(unpacked(bytes), Text(map));
    EXPECT_EQ(unpacked(format + "\1" + camera + "\1A"), Text(map));

    map.m_cameraData.reset();
    EXPECT_EQ(unpacked(format + "\0\1A"s), Text(map));
    EXPECT_EQ(unpacked(format + "\0\0"s), Text(SaveData_Map_World()));
    SaveData_Map_World begun = SaveData_Map_World::GetNewData();
    begun.m_mostRecentLevelID = "A";
    EXPECT_EQ(unpacked(Bytes(map)), Text(begun));
}

TEST(Saves, CanBePrintedWithTheirFieldNames) {
    SaveData_DrawnObject dragon{.m_guid = 5};
    dragon.m_prefabName = "Flower_1";
    dragon.m_monsterData = SaveData_Monster{.m_name = "Anna"};
    std::string text = records::ToString(dragon);
    EXPECT_EQ(text.substr(0, 30), "m_guid:5,m_prefabName:Flower_1");
    EXPECT_NE(text.find("m_name:Anna"), text.npos) << text;
    EXPECT_EQ(records::ToString(SaveData_Map_World{SaveData_Camera{{1, 2, 3.5}, 4}, "A"}),
              "m_cameraData:{m_position:{x:1,y:2,z:3.5},m_orthographicSize:4},m_mostRecentLevelID:A");
    EXPECT_EQ(records::ToString(SaveData_Tutorial{{"a", "b"}}), "m_tipsShownBefore:[a,b]");
}

TEST(Saves, MissingKeysMeanWhatWasTrueBeforeTheyExisted) {
    auto player = FromText<SaveData_PlayerData>(R"({"33": {"x": {"0": "e"}, "y": {}}, "93": 47})");
    EXPECT_EQ(player.CampVer, 0);
    EXPECT_EQ(player._orb_settings, 255);
    EXPECT_TRUE(player.m_FarmEffectOn);
    ASSERT_EQ(player.eventsData.size(), 1u);
    EXPECT_EQ(player.eventsData[0].m_eventId, "e");
    EXPECT_EQ(FromText<SaveData_PlayerData>(R"({"73": 1})")._orb_settings, 25);

    auto settings = FromText<SaveData_Settings>(R"({"24": "3", "34": false, "38": 27})");
    EXPECT_TRUE(settings.m_effectToggle && settings.m_bigPadUI && settings.m_wormholeConfirm);
    EXPECT_EQ(settings.m_preferBarId, 3);
    EXPECT_FALSE(FromText<SaveData_Settings>(R"({"34": false, "38": 28})").m_wormholeConfirm);

    EXPECT_EQ(FromText<SaveData_Shop>("{}").m_iapBuyTime, "{}");
    EXPECT_EQ(FromText<SaveData_EggStorage>("{}").TotalSize, 20);
    EXPECT_EQ(FromText<SaveData_OrbMachineSettings>(R"({"1": 1})").m_makeSetting, 1 + 256 + 512);
    EXPECT_EQ(FromText<SaveData_DragonBook>(R"({"0": {"0": "Obj/Chain_Grass", "1": "Fire"}})").seenBreeds,
              (std::vector<std::string>{"Chain_Grass", "Fire"}));
    EXPECT_FALSE(FromText<SaveData_DrawnObject>(R"({"36": false, "37": {"0": "work"}})").m_WorkBarData);
    EXPECT_EQ(Text(SaveData_Wallet{.m_stone = 3}),
              R"({"emblems":0,"premium":0,"stone":3,"energy":0,)"
              R"("cap_emblems":0,"cap_premium":0,"cap_stone":0,"cap_energy":0})");
}

TEST(Saves, TheDailyPassKeepsItsDates) {
    DateTime noon(2024, 7, 1, 12, 0, 0, DateTime::Kind::Utc);
    SaveData_DailyPass pass{.GemsPerDay = 8, .CreationTime = noon, .LastCollectedTime = noon.AddDays(1)};
    EXPECT_EQ(Aged(pass, 1).LastUpdatedTime, noon.AddDays(1));

    // Times were once saved in local time.
    std::string times = R"({"4": ")" + std::to_string(noon.Ticks()) + R"(", "5": "-1")";
    setenv("TZ", "Europe/Berlin", 1);
    tzset();
    EXPECT_EQ(FromText<SaveData_DailyPass>(times + "}").CreationTime, noon.AddSeconds(-7200));
    EXPECT_EQ(FromText<SaveData_DailyPass>(times + R"(, "-1": 3})").CreationTime, noon);
    unsetenv("TZ");
    tzset();

    std::string bytes = Bytes(pass);
    auto damaged = FromBytes<SaveData_DailyPass>(std::string_view(bytes).substr(0, 30));
    EXPECT_EQ(damaged.GemsPerDay, 25);
    EXPECT_EQ(damaged.DaysLeftToCollect, 30);
    // Garbage after it isn't read.
    SaveData_Shop shop;
    pass.StoreProductId = "product";
    shop.m_dailyPass = pass;
    bytes = Bytes(shop);
    bytes[bytes.find("product") - 1] = char(0xff);  // its length
    EXPECT_THROW(FromBytes<SaveData_Shop>(bytes), UnderflowError);
}

TEST(Saves, EightByteIdsStayDistinct) {
    constexpr uint64_t other = 5 + (uint64_t(1) << 32);
    SaveData_DrawnObject dragon;
    dragon.m_prefabName = "Dragon_1";
    dragon.m_monsterData = SaveData_Monster{.m_name = "Anna"};
    SaveData_OwnedMonsters owned;
    for (uint64_t guid : {uint64_t(5), other}) {
        dragon.m_guid = guid;
        owned.OwnedMonsters.Add(guid, dragon);
    }
    for (const auto& read :
         {FromText<SaveData_OwnedMonsters>(Text(owned)), FromBytes<SaveData_OwnedMonsters>(Bytes(owned))}) {
        ASSERT_EQ(read.OwnedMonsters.Count(), 2);
        EXPECT_EQ(read.OwnedMonsters.At(other).m_monsterData->m_name, "Anna");
    }
    SaveData_Shop shop;
    // Things with the same name stay separate, too.
    shop.GiftItems = {{"a", 5}, {"b", int64_t(other)}, {"c", 5}};
    EXPECT_EQ(FromText<SaveData_Shop>(Text(shop)).GiftItems.size(), 3u);
}

TEST(Saves, DamagedDragonsAreLeftOut) {
    LogCapture log;
    auto owned = FromText<SaveData_OwnedMonsters>(
        R"({"0": {"a": {"0": "1", "1": "First"}, "b": {"0": "1", "1": "Second"}, "c": {"0": "x", "1": "Third"}}})");
    ASSERT_EQ(owned.OwnedMonsters.Count(), 1);
    EXPECT_EQ(owned.OwnedMonsters.At(uint64_t(1)).m_prefabName, "First");
    EXPECT_TRUE(log.Has("Second is left out"));
    EXPECT_TRUE(log.Has("Found invalid monster in owned monsters list!"));
    EXPECT_TRUE(FromBytes<SaveData_OwnedMonsters>(Bytes(owned)).OwnedMonsters.IsEmpty()) << "it has no state";
    EXPECT_TRUE(log.Has("Total errors when loading saved monster data: 1"));

    auto home = FromText<SaveData_MonsterHome>(R"({"0": {"0": "18446744073709551615", "1": "x"}})");
    EXPECT_EQ(home.m_sleeperGuids, std::vector<uint64_t>{UINT64_MAX});
    EXPECT_TRUE(log.Has("Failed to import sleeper guid: x"));
}

TEST(Saves, OnlyObjectsPlacedOnABoardLeaveTheTakeHomeFile) {
    auto egg = [](int tapsLeft) {
        SaveData_DrawnObject object;
        object.m_prefabName = "Egg";
        object.m_exists_tapsLeft = true;
        object.m_tapsLeft = tapsLeft;
        return object;
    };
    SaveData_BringHome file{.m_drawnObjectsData = {egg(1), egg(2)},
                            .m_prefabs = {"Seed", "Seed"},
                            .m_drawnObjectsEvent = {{{egg(3)}, "Spring"}, {{egg(4)}, "Autumn"}}};
    SaveData_BringHome dropped{
        .m_drawnObjectsData = {egg(1)}, .m_prefabs = {"Seed"}, .m_drawnObjectsEvent = {{{egg(3)}, "Spring"}}};
    file.m_drawnObjectsData.push_back(egg(1));  // earned in the meantime
    file.Clean(dropped);
    EXPECT_EQ(Text(file), Text(SaveData_BringHome{.m_drawnObjectsData = {egg(2), egg(1)},
                                                  .m_prefabs = {"Seed"},
                                                  .m_drawnObjectsEvent = {{{egg(4)}, "Autumn"}}}));
    EXPECT_EQ(file.Count(), 3);
    EXPECT_EQ(file.EventCount(), 1);
}
