#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/script/Console.h"
#include "save/engine/Register.h"
#include "tests/base/save/SaveTesting.h"

TEST(SaveOptions, ShowDevelopersWhatIsSaved) {
    AddSaveOptions();
    GameDebugHelper::S().isDebugMode = true;
    {
        LogCapture log;
        DeveloperPanel::Use("QueryAllData");
        EXPECT_TRUE(log.Has("Failed to open database!")) << "nobody is signed in";
    }
    auto store = StartStore();
    SaveFile("A_stats", 7);
    ASSERT_TRUE(FlushSync());
    DeveloperPanel::Use("DevFiles", "A_stats,B");
    struct Case {
        const char *option, *value, *told;
    };
    for (const Case& each : {Case{"QueryAllData", "", R"(A_stats = {"0":7})"},
                             {"PrintSnapshot", "", R"({"A_stats":{"0":7}})"},
                             {"PrintRecords", "", "A_stats = m_timesWon:7,"},
                             {"PrintSyncActions", "", R"("0_save":{"A_stats":{"0":7}})"},
                             {"TestSaveLevelAdv", "", "no level is played"},
                             {"TraceSQL", "true", ""},
                             {"SaveForDev", "", "没有存档文件 B"}}) {
        LogCapture log;
        DeveloperPanel::Use(each.option, each.value);
        EXPECT_TRUE(log.Has(each.told)) << each.option << log.Text();
    }
    LogCapture log;
    EXPECT_TRUE(Await(store->FlushAsync()));
    EXPECT_TRUE(log.Has("[SQL] INSERT OR REPLACE"));
    for (int i = 0; i < 40; ++i) SaveFile("A_stats", i);
    EXPECT_EQ(ZoSyncAction::JsonFileQueue().size(), 30u);
    ZoSyncObject payload;
    payload.SetValue("value", 3);
    ZoSyncAction(SyncType::Offline, FakeSyncAction_Push(payload, true)).WriteToLog(41);
    EXPECT_EQ(ZoSyncAction::JsonFileQueue().back().WriteToJson(),
              R"({"Count":41,"0_patch_offline":{"__flush__":{"Payload":{"value":3}}}})");

    background::SetInOrder(false);
    DeveloperPanel::Use("HoldSeconds", "1");
    DeveloperPanel::Use("TestAsync");
    Task<bool> flush = store->FlushAsync();
    for (int i = 0; i < 50; ++i) RunFrame();
    EXPECT_FALSE(flush.IsDone()) << "writes wait";
    EXPECT_TRUE(RunUntil([&] { return log.Has("释放数据库连接"); }));
    background::SetInOrder(true);  // or frames could reach the time limit during a write
    EXPECT_TRUE(Await(flush));
}

TEST(SaveOptions, CanReplaceAnyFileInTheStore) {
    auto replace = [](const char* file, const char* data) {
        LogCapture log;
        Console::Run({"ReplaceData", file, data});
        for (int i = 0; i < 5; ++i) RunFrame();
        return log.Has("修改完成!");
    };
    EXPECT_FALSE(replace("Level_Home", "{")) << "there is no store yet";
    auto store = StartStore();
    SaveFile("Level_Home", 7);
    ASSERT_TRUE(FlushSync());
    constexpr const char* k_hostile = "a'); DROP TABLE storage; --";
    EXPECT_TRUE(replace("Level_Home", "{"));
    EXPECT_TRUE(replace(k_hostile, k_hostile));
    auto rows = RowsOf(DatabasePath());
    EXPECT_EQ(rows["Level_Home"], "{");
    EXPECT_EQ(rows[k_hostile], k_hostile);
}
