#pragma once
#include <string>

#include "engine/core/Static.h"

struct SaveData_HomeStats;
class UberDictionaryForLevelData;

/// The player's results over all levels: stars, wins, and what these unlock.
struct LevelDataManager {
    struct Statics {
        // As last counted.
        int TotalLevelStarsEarned = 0, TotalHomeStarsEarned = 0;
        int HighestLevelID = 0;  // the highest number among won levels
    };
    static Statics& S() { return Static<Statics>(); }

    /// Every level by its id.
    static UberDictionaryForLevelData& LevelData();
    /// Reads the player's results for all levels.
    static void LoadLevelData();
    /// Call it after levels or saves have changed.
    static void ReTallyNumStarsEarned();
    static int TotalStarsEarned() { return S().TotalLevelStarsEarned + S().TotalHomeStarsEarned; }
    static int TotalStarsPossible();
    static int GetNumLevelsWon();
    /// The camp's, as of its last save.
    static SaveData_HomeStats SavedCampStats();

    /// How many rewards the player may take home from a level.
    static int GetNumPickAndChooseRewardsAllowed();
    static bool UnlockedRewardsYet();

    // Only ever raises it.
    static void SetHighestLevelId(int chainNumber);
    static void SetHighestLevelId(const std::string& chainNumber);
};
