#include "level/Register.h"

#include "core/game/SavedParts.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "save/engine/SaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"
#include "save/records/TakeHomeRecords.h"
#include "save/records/WorldMapRecord.h"
#include "server/client/RewardActions.h"

void RegisterLevels() {
    SaveFileKind::Register<SaveData_LevelStats>("*_stats");
    SaveFileKind::Register<SaveData_HomeStats>("_homeStats");
    SaveFileKind::Register<SaveData_BringHome>("_BringHome");
    SaveFileKind::Register<SaveData_EnterLevelItem>("_EnterLevelItem");
    SaveFileKind::Register<SaveData_Map_World>("*_WorldMap");
    SaveFileKind::Register<SaveData_Level>("");  // named by the level alone
    LoadScript::Read(LoadScriptID::LevelData, &LevelDataManager::LoadLevelData);
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_unlockedAnyCamps, Level::S().UnlockedAnyCamps);
        copy(saved.m_HighestLevelId, LevelDataManager::S().HighestLevelID);
    });
    RewardActions::S().GiveEventItems = [](List<RewardData> items, std::string eventId) {
        SaveLoad::AddItemRewardToEventLevel(items, eventId);
    };
}
