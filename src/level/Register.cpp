#include "level/Register.h"

#include "core/game/LoadScript.h"
#include "data/FileUtils.h"
#include "engine/files/Files.h"
#include "level/NecessaryLevelData.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/LevelRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/ProgressRecords.h"
#include "save/records/TakeHomeRecords.h"
#include "save/records/WorldMapRecord.h"

void RegisterLevels() {
    SaveFileKind::Register<SaveData_LevelStats>("*_stats");
    SaveFileKind::Register<SaveData_HomeStats>("_homeStats");
    SaveFileKind::Register<SaveData_BringHome>("_BringHome");
    SaveFileKind::Register<SaveData_EnterLevelItem>("_EnterLevelItem");
    SaveFileKind::Register<SaveData_Map_World>("*_WorldMap");
    SaveFileKind::Register<SaveData_Level>("");  // named by the level alone
    LoadScript::Read(LoadScriptID::LevelData, [] {
        NecessaryLevelData::Deserialize(
            Files::Read(FileUtils::Instance()->GetFilePath(NecessaryLevelData::BinPath)));
    });
}
