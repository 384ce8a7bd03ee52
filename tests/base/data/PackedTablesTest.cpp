// Every table that the game asks for is in the package.
#include <gtest/gtest.h>

#include <algorithm>

#include "core/app/GlobalDefine.h"
#include "core/game/TableValues.h"
#include "data/ExcelTextDatabase.h"
#include "data/FileUtils.h"
#include "engine/core/Frame.h"
#include "engine/files/Places.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/RecordText.h"

TEST(PackedTables, AllCanBeReadByTheirCaptions) {
    Places::SetPackage("build/package");
    int rows = 0;
    for (const auto& [table, resources] : ExcelTextDatabase::Tables())
        for (const ExcelRow& row : ExcelTextDatabaseLoader(table)) {
            EXPECT_TRUE(std::ranges::any_of(row.GetData(), &ExcelCell::HasValue))
                << table << ", line " << row.SourceLine();
            ++rows;
        }
    EXPECT_GT(rows, 50);
    auto files = FileUtils::Instance();
    files->SetVersion(GlobalDefine::Get().hardVersionCode, GlobalDefine::Get().buildTime);
    for (const char* name : {"goals", "levels", "matchobjectspritedefs", "drawnobjectspriteconfigs"})
        files->RegisterPath("lb/" + std::string(name) + ".bytes");
    files->TrySave2DataPath().Forget();
    for (int i = 0; i < 10; ++i) RunFrame();
    ConfigMgr tables;
    tables.Init();
    EXPECT_NO_THROW(tables.GetLevels());
    EXPECT_FALSE(tables.HasLevelData("no such level"));

    std::vector<std::string> goals, old;
    ConfigMgr::Goals("goals").LoadAll([&](const std::string&, const std::vector<GoalData>& level) {
        for (const GoalData& goal : level) goals.push_back(RecordText(goal));
    });
    for (const GoalData& goal : GoalManager::LoadGoals_DEBUG()) old.push_back(RecordText(goal));
    EXPECT_EQ(old, goals);
}

TEST(PackedTables, TheGlobalValuesAreRead) {
    Places::SetPackage("build/package");
    EXPECT_FALSE(GlobalDefine::Get().OrbMachineAreas.Areas.empty());
    TableValues::Load();
    EXPECT_GT(TableValues::Get().BaseStorageOf(CurrencyID::Energy), 0);
    EXPECT_EQ(TableValues::Get().BaseStorageOf(CurrencyID::Booster_Bomb), 99);
}
