#include "level/Register.h"

#include "save/engine/SaveFileKind.h"
#include "save/records/LevelStatsRecord.h"

void RegisterLevels() {
    SaveFileKind::Register<SaveData_LevelStats>("*_stats");
}
