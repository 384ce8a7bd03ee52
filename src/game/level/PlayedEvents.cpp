#include "level/PlayedEvents.h"

#include <algorithm>

#include "core/game/SavedParts.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "foundation/logging/LoggerManager.h"
#include "level/ConfigMgr.h"
#include "level/LevelData.h"
#include "objects/merge/DrawnObject.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/PlayerRecord.h"

bool PlayedEvents::CanSeeEventPopup() {
    constexpr int k_powerToSeeEvents = 3;
    return DrawnObject::GetCampDragonPower(false) > k_powerToSeeEvents;
}

const std::vector<SaveData_Event>& PlayedEvents::SavedEvents() {
    return SavedParts<SaveData_PlayerData>::Make().eventsData;
}

bool PlayedEvents::IsUserPlayedTheEvent(const std::string& levelId, const std::string& eventId) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    if (!level) LogWarning("找不到该关卡的配置信息" + levelId);
    return level && level->Stats().m_eventID == eventId;
}

Task<bool> PlayedEvents::RemoveUnusedEventMapData() {
    auto isEventLevel = [](const std::string& name) {
        const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(name);
        return level && level->IsEventLevel();
    };
    std::vector<std::string> ended, running;
    for (const SaveData_Event& event : SavedEvents()) {
        bool isOver = event.m_timeOfEventEnd < ZoServices::Now();
        if (isOver && !(isEventLevel(event.m_eventName) && ZoSaveLoad::HasGameData(event.m_eventName)))
            continue;
        std::vector<std::string>& names = isOver ? ended : running;
        if (!std::ranges::count(names, event.m_eventName)) names.push_back(event.m_eventName);
    }
    for (const std::string& name : ended) {
        if (std::ranges::count(running, name)) {
            LogError("[" + name + "]正在进行.不能清空");
            continue;
        }
        co_await ZoSaveLoad::ClearLevelData(name);
        LoggerManager::Logger().Debug("清空[" + name + "]关卡数据[云存档]", LoggerManager::NetWorkEventID);
    }
    co_return co_await ZoSyncManager::Instance()->FlushAsync();
}
