#pragma once
#include <string>
#include <vector>

#include "creatures/MonsterInfo.h"

class Monster;
enum class MonsterTypeID : int;
struct SaveData_DrawnObject;
struct SaveData_OwnedMonsters;

/// The player's dragons, wherever they are: every dragon whose home is a camp, with its whole record, in a
/// save file of its own. Dragons that belong to away levels are saved with their level.
struct OwnedMonsterManager {
    static constexpr float k_unSummonTime = 5;  // seconds

    static void Init(const SaveData_OwnedMonsters& record);
    static void Save(SaveData_OwnedMonsters& record);
    static const SaveData_OwnedMonsters& GetSaveData();

    // Stores the dragon in its current state.
    static void UpdateMonsterData(Ref<Monster> dragon);
    static void UpdateMonsterData(const MonsterInfo& info);
    static void UpdateMonsterData(SaveData_DrawnObject record);
    static void UpdateAllOwnedMonsterDataFromCurrentLevel();
    static void TryRemoveMonster(Ref<Monster> dragon);

    static int GetOwnedMonstersCount();
    /// By kind, in the level whose dragons were last requested.
    static int GetMonsterCount(const std::string& prefabName);
    static std::vector<SaveData_DrawnObject> GetMonstersWithCurrentLevel(const std::string& levelId);
    static bool ShouldSaveMonsterToNormalLevelFile(const Monster& dragon);
    /// Any dragon of that type from the camp, if there is one.
    static const SaveData_DrawnObject* GetMonsterOfTypeFromHomeArea(
        MonsterTypeID type, bool allowMonstersThatAreCarryingSomething);
    /// Sends dragons home from a level that is discarded.
    static void ResetLevelMonsters(const std::string& levelId);
    /// Sends a dragon home at the end of a level.
    static void UnSummon(Ref<Monster> dragon);
};
