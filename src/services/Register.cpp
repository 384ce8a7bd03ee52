#include "services/Register.h"

#include "save/engine/SaveFileKind.h"
#include "save/records/ProgressRecords.h"

void RegisterServices() {
    SaveFileKind::Register<SaveData_InnerMetrics>("_InnerMetrics");
}
