#include "events/Register.h"

#include "events/Component_ServerCurrencyBar.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/EventRecords.h"
#include "save/records/LevelCompanionRecords.h"

void RegisterEvents() {
    RegisterComponent<Component_ServerCurrencyBar>();
    SaveFileKind::Register<SaveData_EventCharger>("EventChargerOrder");
    SaveFileKind::Register<SaveData_LevelChineseLong>("*_ChineseLong");
}
