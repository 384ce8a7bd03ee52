#pragma once
#include "engine/core/Static.h"

/// Switches for the developer console; in a player's game they keep these values.
struct DEBUG {
    bool PrintDebugLogMessages = true;  // in development builds
    bool PrintInput = false;
    bool PrintMouseCoords = false;
    bool CheckErrors_ThisIsASlowOperation = false;
    bool LogRecipes = false;
    bool PrintClickedObjects = false;
    bool PrintLootTables = false;
    bool PrintNoMatchRecipeWarning = false;
    bool PrintHarvestableCount = false;
    bool CheckForMissingOrDupedKeys = false;
    bool PrintObjectDestruction = false;
    bool PrintMatchChains = false;
    bool PrintObjectCreationTimes = false;
    bool PrintCurrencyCapUpdates = false;
    bool PrintSaveLoadMessages = false;
    bool PrintSharedDeadMaterialCounts = false;
    bool ForceAllMonstersToRelax = false;
    bool ForceAllMonstersToSleep = false;
    bool Cheat_AllAutonomyOn = true;  // otherwise idle dragons stay idle
    bool EnemiesOff = false;
    bool Tips_AllowRepeats = false;
    bool UnlockAllLevels = false;
    bool AllowCrashIntoDataLoading = false;
    bool CameraBoundsUnlocked = false;
    bool CameraDebugCoordsEnabled = false;
    bool CameraDebugStateEnabled = false;
    bool DisableMatching = false;
    bool PrintGoalsOnLoad = false;

    static DEBUG& S() { return Static<DEBUG>(); }
};
