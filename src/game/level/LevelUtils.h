#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Ref.h"
#include "engine/core/Static.h"

class Level;
enum class EnumLevelEndStatus : int;

ENUM(EnumLevelEvent, Enter, Exit)

/// What the player did since the scene began. It counts actions, not amounts.
struct LevelStats {
    int mergeCount = 0, comboCount = 0;
    int movesCount = 0;  // objects that were dragged
    int orderCount = 0;  // of dragons sent to work
    int coinsEarned = 0, gemsEarned = 0, stonesEarned = 0;
    int lifeEarned = 0;  // given; nothing in the game reads it
    int noOfTilesHealedByHearts = 0, noOfTilesHealedByAutomaticallyAtEnd = 0;
};

/// Tells the analytics, and the level itself, when a visit begins and ends.
struct LevelUtils {
    static LevelStats& Stats() { return Static<LevelStats>(); }
    // Does nothing without a level.
    static void StartLevel(Ref<Level> level);
    static void EndLevel(Ref<Level> level, EnumLevelEndStatus status);
    /// For when the player goes elsewhere: ends the camp, or a level that is still being played.
    static void LeaveCurrentLevel();
};
