#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "save/records/LevelStatsRecord.h"

/// What the world map shows about a level, and the player's results there. All levels are loaded from the
/// start, so that this doesn't need the whole table of levels. `Describe` has the packaged file's fields.
struct NecessaryLevelData {
    static constexpr const char* BinPath = "pregenerate.bytes";

    std::string LevelID;
    int LevelChainNumber = 0;
    bool IsChallenge = false, IsSecret = false, StartsVisible = false;
    int MaxStars = 0;
    std::string M_LocKey_OnMap;
    std::vector<std::string> Parents;
    bool IsTest = false;
    SaveData_LevelStats Stats;
    std::string RewardPrefabNameEarned;  // from the last win, until the world map has shown it

    struct Statics {
        Map<std::string, NecessaryLevelData> NecessaryLevelDataDictionary;  // by level
        int TotalHomeStarsPossible = 0, TotalLevelStarsPossible = 0, TotalChallengePossible = 0;
    };
    static Statics& S() { return Static<Statics>(); }
    /// Creates an entry for a level that isn't in the file.
    static NecessaryLevelData& Of(const std::string& levelId);

    /// The packaged file: first the totals, then all levels.
    static void Deserialize(std::string_view bytes);
    /// Call it after another save was loaded.
    static void Reset();

    bool EverCompleted() const { return Stats.m_timesWon > 0; }
    int ChallengeStars() const { return Stats.m_timesWon < 3 ? Stats.m_timesWon : 3; }
    int DisplayStars() const {
        return IsChallenge && Stats.m_timesWon < 3 ? ChallengeStars() : Stats.m_maxStarsAchieved;
    }
    int CombinedStarTotal() const { return Stats.m_maxStarsAchieved + (IsChallenge ? ChallengeStars() : 0); }
    /// How dead its place on the map looks: less so with each star.
    int GetMapLocationDeadLevel() const;

    static void Describe(Fields<NecessaryLevelData>& fields);
    struct File {
        int TotalHomeStarsPossible = 0, TotalLevelStarsPossible = 0, TotalChallengePossible = 0;
        std::vector<NecessaryLevelData> Levels;
        static void Describe(Fields<File>& fields);
    };
};
