#include "events/EnterLevelItems.h"

#include <algorithm>

#include "core/events/GameEvents.h"
#include "core/services/ZoServices.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/records/TakeHomeRecords.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char *k_file = "_EnterLevelItem", *k_isMended = "BUG_EVENT_LEVEL_PANEL";

void FixEventLevelPanelBug() {
    GameEventLoadHomeSaveData::Unlisten(&FixEventLevelPanelBug);
    auto taken = ZoSaveLoad::LoadIfSound<SaveData_EnterLevelItem>(k_file);
    const auto& camp = SaveData_Level::S().CurrentLoadedData;
    if (taken && !taken->items.empty() && camp) {
        SaveData_EnterLevelItem present;
        for (const SaveData_DrawnObject& object : camp->m_drawnObjectsData)
            if (std::count(taken->items.begin(), taken->items.end(), object.m_guid))
                present.items.push_back(object.m_guid);
        ZoSaveLoad::Save(present, k_file);
    }
    ZoSaveLoad::MarkOnceSaved(k_isMended).Forget();
}

/// The camp itself knows them from now on.
void ForgetWonDoors(SaveFiles& files) {
    GameEventLevelSave::Unlisten(&ForgetWonDoors);
    files.trees.Set(k_file, records::Export(SaveData_EnterLevelItem()));
}
}  // namespace

std::vector<uint64_t> EnterLevelItems::TakeWonDoors() {
    auto entered = ZoSaveLoad::LoadIfSound<SaveData_EnterLevelItem>(k_file);
    if (!entered || entered->items.empty()) return {};
    GameEventLevelSave::Listen(&ForgetWonDoors);
    return entered->items;
}

void EnterLevelItems::CheckEventLevelPanelBug() {
    if (ZoServices::IsReady() && !ZoServices::GetDB().GetBool(k_isMended))
        GameEventLoadHomeSaveData::Listen(&FixEventLevelPanelBug);
}
