#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class MatchObjectDefinition;

/// What developers do to the running game, from their panel or, by the same names, from the console. It is
/// only in a scene after `SROptions::InitConsole` was called; in a player's game there is none.
class ConsoleCommands : public Singleton<ConsoleCommands> {
public:
    /// Switches for the whole game; all off for players.
    struct Switches {
        bool TEST_SimulateAndroidBackButtonPress = false;  // only once, in the next frame
        bool TEST_CHALLENGES_MODE_ENABLED = false;         // locations always offer their challenge
        bool TEST_ALWAYS_PROGRESSION_DUPE = false;         // offers of duplicates always appear
    };
    static Switches& S() { return Static<Switches>(); }
    /// True for all calls within one frame, like the real key.
    static bool IsBackPressSimulated();

    // ---- Levels, as player support changes them. These work without a console ----
    static void ResetLevel(std::string levelID);
    static void ClearHome();  // the camp starts over
    static void SetLevelStar(std::string levelID, int stars);
    /// Wins all levels up to that position in their chain.
    static void UnlockUntil(int chainNumber, int stars);
    /// On every map, including seasonal ones.
    static void WinAllLevels(int stars);
    /// False if it has been played before.
    static bool UnlockLevel(const std::string& levelID, int stars);
    /// Makes an open world map show what was unlocked; otherwise it does so when it opens.
    static void UpdateWorldLocations();
    /// On the world map: the level whose panel is open, or else the last one that the player can enter.
    static void WinNextLevel();

    // ---- The current level (ConsoleCommands_Level.cpp) ----
    void Win();
    void SetTimesWonSinceLastReward(int count);
    void ResetTimeWin();
    /// The goal at that position among the open ones.
    void SkipQuestFromChain(int index);
    void DisableGoalProgress();
    void EnableGoalProgress();
    void HealAllLand();
    /// For callers that must not stall a frame.
    Task<> HealAllLandEnumerator();
    void HealTiles(int count);
    void KillTiles(int count);
    void SetDragonPower(int power);

    // ---- Objects (ConsoleCommands_Objects.cpp) ----
    /// One if no count is given. A name that matches no kind stands for all kinds that contain it.
    void SpawnObjectType(const std::string& name, std::optional<int> count = {});
    void SpawnMass(const std::string& text, std::optional<int> count = {});
    /// Two comma-separated lists.
    void SpawnFromList(const std::string& ids, const std::string& counts);
    void SpawnFromList_Ex(const std::optional<std::vector<std::string>>& ids,
                          const std::optional<std::vector<int>>& counts);
    void SpawnFlowers();
    void SpawnAllObjects();
    void SpawnAllEggs();
    void DestroyAllObjects();
    void DiscoverAll();
    // Pretends that the tables don't have it, until it is added again.
    void RemoveMatchObjectData(const std::string& name);
    void ReAddMatchObjectData(const std::string& name);
    void RemoveDreamflowerData() { RemoveMatchObjectData("Flower_1"); }
    void ReAddDreamflowerData() { ReAddMatchObjectData("Flower_1"); }

    // ---- The wallet and the stars ----
    // These also raise the cap to that amount.
    void SetPremium(int amount);
    void SetStone(int amount);
    void SetCoins(int amount);
    void SetEnergy(int amount);
    // What no longer fits is lost.
    void SetCapCoins(int amount);
    void SetCapStone(int amount);
    /// Sets when the next chalice comes.
    void SetEnergySecsLeft(int seconds);
    void SetLifeSecsLeft(int seconds);
    /// Pretends that the player has earned that many in levels, until they are recounted.
    void SetStars(int count);

    // ---- Dragons and zomblins (ConsoleCommands_Beings.cpp) ----
    void RelaxAll(bool on);
    void SleepAll(bool on);
    /// Sends all dragons to bed now, tired or not.
    void ForceSleep();
    void WakeAll();
    /// Switches whether dragons choose by themselves what to do.
    void ToggleAutonomy();
    /// All dragons and eggs of each breed in the collection book. Asks first.
    void SpawnAllDragons();
    // Only in a level with a scenario for them.
    void SpawnNextEnemy();
    void NextOnslaught();
    void ForceAnEnemy();
    void EnemiesOff();
    void EnemiesOn();

    // ---- Saves and timers ----
    /// Asks first.
    void DeleteAllSaves();
    void ClearHomeStatus();
    void ClearPlayerStatus();
    void ClearMonster();
    void DumpTimerData();
    void RemoveTimersFromDisk();
    void SpawnNextDailyChest();
    void DeleteSavedVictoryChests();
    /// Makes all tips appear again.
    void ResetTutorial();

    // ---- Switches and the screen ----
    void ToggleMatching();
    void WorldMapFreePan();
    void ToggleChallengesTestMode();
    void ToggleAlwaysProgressionDupe();
    void SimulateAndroidBackButtonPress();
    /// Opens and shows all places on the world map.
    void ToggleLevelUnlocks();
    /// Works for tips that have been shown and normally appear only once.
    void ShowTutorial(const std::string& tip);
    void TryShowRatingDialog();
    void ToggleUI();
    /// See `ScreenshotSetCapture`.
    void CaptureScreenshots();
    void ToggleCameraDebug();
    void ShakeCamera(float amount, float seconds);
    void TimeScale(float factor);

    /// Handles the developers' keys.
    void Update() override;

private:
    Map<std::string, Ptr<MatchObjectDefinition>> dataCache;  // removed from the registry
};

/// The panel's second list, which has one row.
struct SROptionsSuperRoot {
    static void CompleteLevel();
};
