#include "events/Register.h"

#include "save/engine/SaveFileKind.h"
#include "save/records/EventRecords.h"
#include "save/records/LevelCompanionRecords.h"

void RegisterEvents() {
    SaveFileKind::Register<SaveData_EventCharger>("EventChargerOrder");
    SaveFileKind::Register<SaveData_LevelChineseLong>("*_ChineseLong");
}
