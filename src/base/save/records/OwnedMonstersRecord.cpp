#include "save/records/OwnedMonstersRecord.h"

#include "core/app/Faults.h"
#include "engine/core/Log.h"

namespace {
/// Returns what the binary form of a dragon lacks, or null.
const char* MissingPart(const SaveData_DrawnObject& dragon) {
    if (dragon.m_prefabName.empty()) return "empty prefab ID";
    return dragon.m_monsterData ? nullptr : "null monster data in the DrawnObject definition";
}
}  // namespace

void SaveData_OwnedMonsters::Take(std::vector<SaveData_DrawnObject> dragons, bool isTree) {
    OwnedMonsters.Clear();
    int errors = 0;
    for (size_t i = 0; i < dragons.size(); ++i) {
        SaveData_DrawnObject& dragon = dragons[i];
        const char* missing = isTree ? nullptr : MissingPart(dragon);
        if (missing) {
            ++errors;
            ReportFault(std::string("Found invalid monster save data (") + missing +
                        ") when loading monster number " + std::to_string(i) +
                        " Other parts of its data may be corrupted as well.");
        } else if (dragon.m_guid == 0) {
            LogError("Found invalid monster in owned monsters list!");
        } else if (OwnedMonsters.Contains(dragon.m_guid)) {
            LogError("Two owned dragons have the guid " + dragon.LocalId() + ": " + dragon.m_prefabName +
                     " is left out");
        } else {
            OwnedMonsters.Add(dragon.m_guid, std::move(dragon));
        }
    }
    if (errors) ReportFault("Total errors when loading saved monster data: " + std::to_string(errors));
}
