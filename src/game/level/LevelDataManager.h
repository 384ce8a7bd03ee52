#pragma once
#include <string>

#include "engine/core/Static.h"

struct SaveData_HomeStats;
class UberDictionaryForLevelData;

/// What the player has reached over all levels: stars, wins, and what these allow.
struct LevelDataManager {
    struct Statics {
        // As last counted.
        int TotalLevelStarsEarned = 0, TotalHomeStarsEarned = 0;
        int HighestLevelID = 0;  // the highest number of a level that was won
    };
    static Statics& S() { return Static<Statics>(); }

    /// Every level by its id.
    static UberDictionaryForLevelData& LevelData();
    /// Reads what is known of all levels.
    static void LoadLevelData();
    /// After levels or saves have changed.
    static void ReTallyNumStarsEarned();
    static int TotalStarsEarned() { return S().TotalLevelStarsEarned + S().TotalHomeStarsEarned; }
    static int TotalStarsPossible();
    static int GetNumLevelsWon();
    /// Of the camp, when it was last saved.
    static SaveData_HomeStats SavedCampStats();

    /// How many rewards the player may take home from a level.
    static int GetNumPickAndChooseRewardsAllowed();
    static bool UnlockedRewardsYet();

    // Raised only.
    static void SetHighestLevelId(int chainNumber);
    static void SetHighestLevelId(const std::string& chainNumber);
};
