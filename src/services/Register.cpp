#include "services/Register.h"

#include "core/game/SavedParts.h"
#include "save/records/ProgressRecords.h"

void RegisterServices() {
    SavedParts<SaveData_InnerMetrics>::Register(LoadScriptID::LoadInnerMetrics, ZoSaveLoad::METRICS);
}
