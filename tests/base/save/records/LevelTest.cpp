#include "engine/core/Log.h"
#include "save/records/LevelCompanionRecords.h"
#include "tests/base/save/records/RecordTesting.h"

namespace {
SaveData_Level Example() {
    SaveData_Level level;
    level.m_mapVersion = 3;
    level.m_totalPoints = 5'000'000'000;
    level.m_drawnObjectsData.resize(2);
    level.m_drawnObjectsData[0].m_prefabName = level.m_drawnObjectsData[1].m_prefabName = "Seed";
    level.m_drawnObjectsData[1].m_guid = 7;
    level.m_cameraData = SaveData_Camera{{1, 2, -10}, 4};
    level.m_goals = {{.m_localID = "Home_A1", .m_timesDoneSoFar = 2, .m_skipCost = 30}};
    SaveData_Board& board = level.m_boardData.emplace();
    board.m_cellsData = {
        {.m_xIndex = 4, .m_yIndex = 5, .m_deathSaveData = SaveData_DeathComponent{2, 9, 30}},
        {.m_isKeyhole = true, .m_keyedFogGroupIdName = "Key_A", .m_keyObjectPrefabName = "Key"}};
    board.m_fogMapData.m_fogGroupIDMap = Grid<FogGroupID>(2, 3);
    board.m_fogMapData.m_fogGroupIDMap.Set(1, 2, *ParseEnum<FogGroupID>("B"));
    board.m_fogMapData.m_unlockedFogArea = {"Meadow"};
    return level;
}
}  // namespace

TEST(LevelRecords, RoundTripInBothFormats) {
    SaveData_Level level = Example();
    const std::string text = Text(level), bytes = Bytes(level);
    auto fromTree = FromText<SaveData_Level>(text);
    EXPECT_EQ(Text(fromTree), text);
    EXPECT_EQ(EnumText(fromTree.m_boardData->m_fogMapData.m_fogGroupIDMap.Get(1, 2)), "B");
    EXPECT_EQ(fromTree.m_boardData->m_cellsData[0].m_deathSaveData->m_HP_Target, 9);
    EXPECT_EQ(Text(FromBytes<SaveData_Level>(bytes)), text);
    EXPECT_EQ(FromBytes<SaveData_LevelVersion>(bytes).version, 3);
    EXPECT_EQ(FromText<SaveData_LevelVersion>(text).version, 3);
}

TEST(LevelRecords, DamageAfterTheBoardLosesOnlyWhatFollowsIt) {
    SaveData_Level level = Example();
    level.m_goals.push_back({.m_localID = "Home_B1"});
    level.m_currentPoints = 70;
    level.m_rewardsSavedToFile = level.m_levelComplete = true;
    const std::string bytes = Bytes(level);
    int refused = 0, whole = 0;
    LogCapture log;
    for (size_t size = 0; size < bytes.size(); ++size) {
        SaveData_Level cut;
        try {
            cut = FromBytes<SaveData_Level>(std::string_view(bytes).substr(0, size));
        } catch (const UnderflowError&) {
            ++refused;
            continue;
        }
        ++whole;
        ASSERT_EQ(Text(*cut.m_boardData), Text(*level.m_boardData)) << size;
        ASSERT_EQ(cut.m_drawnObjectsData.size(), 2u);
        ASSERT_LE(int(cut.m_levelComplete), int(cut.m_rewardsSavedToFile)) << "garbage was read as data";
        ASSERT_EQ(cut.m_totalPoints, 70u);
    }
    EXPECT_GT(refused, 300);
    EXPECT_GT(whole, 50);
    EXPECT_TRUE(log.Has("Expected 2 goals, but only found 1."));
    EXPECT_TRUE(log.Has("Failed to load Format 4 data"));
    EXPECT_TRUE(log.Has("Failed to load Format 6 data"));
}

TEST(LevelRecords, OlderLevelsGetDefaultsForMissingFields) {
    SaveData_Level level = Example();
    level.m_currentPoints = 44;
    level.m_rewardsSavedToFile = level.m_levelComplete = true;
    level.m_playTimeData = SaveData_Timer{8, 9};
    level.m_timeRemaining = 5;
    for (int format : {2, 4, 6, 10}) {
        SCOPED_TRACE(format);
        SaveData_Level old = Aged(level, format);
        EXPECT_EQ(old.m_mapVersion, format < 5 ? -1 : 3);
        EXPECT_EQ(old.m_goals.size(), format < 3 ? 0u : 1u);
        EXPECT_EQ(old.m_playTimeData->m_timeLeft, format < 4 ? 1 : 8);
        EXPECT_EQ(old.m_rewardsSavedToFile, format >= 4);
        EXPECT_EQ(old.m_levelComplete, format >= 6);
        EXPECT_EQ(old.m_timeRemaining, format < 7 ? -1 : 5);
        EXPECT_EQ(old.m_totalPoints, 44u);
    }

    auto old = FromText<SaveData_Level>(R"({"0": 44, "4": {"G": {"0": "G", "4": 30, "5": 1}}})");
    EXPECT_EQ(old.m_totalPoints, 44u);
    EXPECT_EQ(old.m_mapVersion, 0);
    ASSERT_EQ(old.m_goals.size(), 1u);
    EXPECT_EQ(old.m_goals[0].m_skipCost, -1);  // its price is from another time
    EXPECT_EQ(Aged(Example().m_goals[0], 3).m_skipCost, -1);
}
