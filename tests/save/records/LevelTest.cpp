#include "save/records/LevelRecords.h"

#include <gtest/gtest.h>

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

TEST(LevelRecords, ComeBackWholeFromBothForms) {
    SaveData_Level level = Example();
    const std::string text = records::Export(level).WriteToJson();
    SaveData_Level fromTree;
    records::Import(fromTree, records::Export(level));
    EXPECT_EQ(records::Export(fromTree).WriteToJson(), text);
    EXPECT_EQ(EnumText(fromTree.m_boardData->m_fogMapData.m_fogGroupIDMap.Get(1, 2)), "B");
    EXPECT_EQ(fromTree.m_boardData->m_cellsData[0].m_deathSaveData->m_HP_Target, 9);

    ByteWriter bytes;
    records::Write(level, bytes);
    ZoBinaryReader reader(bytes.Bytes());
    SaveData_Level fromBytes;
    records::Read(fromBytes, reader);
    EXPECT_EQ(records::Export(fromBytes).WriteToJson(), text);

    // Any cut is an error, never a crash or half a level.
    for (size_t size = 0; size < bytes.Bytes().size(); size += 3) {
        ZoBinaryReader cut(std::string_view(bytes.Bytes()).substr(0, size));
        SaveData_Level level;
        EXPECT_ANY_THROW(records::Read(level, cut)) << size;
    }
}

TEST(LevelRecords, OlderLevelsGetWhatTheyLack) {
    SaveData_Level level;
    ZoSyncObject old = *ZoSyncObject::ReadFromJson(R"({"0": 44, "4": {"G": {"0": "G", "4": 30, "5": 1}}})");
    records::Import(level, old);
    EXPECT_EQ(level.m_totalPoints, 44u);
    EXPECT_EQ(level.m_mapVersion, 0);
    ASSERT_EQ(level.m_goals.size(), 1u);
    EXPECT_EQ(level.m_goals[0].m_skipCost, -1);  // its price is from another time
}
