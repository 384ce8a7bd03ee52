#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class MatchObjectDefinition;

/// What developers do to the running game, from their panel or, by the same names, from the console. It
/// stands in a scene only once `SROptions::InitConsole` was called: in a player's game it is none.
class ConsoleCommands : public Singleton<ConsoleCommands> {
public:
    /// What it switches for the game at large; all off for players.
    struct Switches {
        bool TEST_SimulateAndroidBackButtonPress = false;  // once, in the next frame
        bool TEST_CHALLENGES_MODE_ENABLED = false;         // locations always offer their challenge
        bool TEST_ALWAYS_PROGRESSION_DUPE = false;         // duplicate offers come without being asked for
    };
    static Switches& S() { return Static<Switches>(); }
    /// True for all who ask in one frame, as with the key itself.
    static bool IsBackPressSimulated();

    // ---- Levels, as the server's people change them for a player. These work without a console ----
    static void ResetLevel(std::string levelID);
    static void ClearHome();  // the camp begins anew
    static void SetLevelStar(std::string levelID, int stars);
    /// Wins all levels up to that place in their chain.
    static void UnlockUntil(int chainNumber, int stars);
    /// On every map, seasonal ones too.
    static void WinAllLevels(int stars);
    /// False for one that was played before.
    static bool UnlockLevel(const std::string& levelID, int stars);
    /// The world map shows what was unlocked; elsewhere it does so anyway, when it opens.
    static void UpdateWorldLocations();
    /// On the world map: the one whose panel is open, or else the last that is open to the player.
    static void WinNextLevel();

    // ---- The level that is played (ConsoleCommands_Level.cpp) ----
    void Win();
    void SetTimesWonSinceLastReward(int count);
    void ResetTimeWin();
    /// The goal at that place among the open ones.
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
    /// One without a count. A name that no kind has stands for all that contain it.
    void SpawnObjectType(const std::string& name, std::optional<int> count = {});
    void SpawnMass(const std::string& text, std::optional<int> count = {});
    /// Two lists of words between commas.
    void SpawnFromList(const std::string& ids, const std::string& counts);
    void SpawnFromList_Ex(const std::optional<std::vector<std::string>>& ids,
                          const std::optional<std::vector<int>>& counts);
    void SpawnFlowers();
    void SpawnAllObjects();
    void SpawnAllEggs();
    void DestroyAllObjects();
    void DiscoverAll();
    // As if the tables didn't have it, until it is added again.
    void RemoveMatchObjectData(const std::string& name);
    void ReAddMatchObjectData(const std::string& name);
    void RemoveDreamflowerData() { RemoveMatchObjectData("Flower_1"); }
    void ReAddDreamflowerData() { ReAddMatchObjectData("Flower_1"); }

    // ---- The wallet and the stars ----
    // There is room for as much, from then on.
    void SetPremium(int amount);
    void SetStone(int amount);
    void SetCoins(int amount);
    void SetEnergy(int amount);
    // What doesn't fit any more is gone.
    void SetCapCoins(int amount);
    void SetCapStone(int amount);
    /// When the next chalice comes.
    void SetEnergySecsLeft(int seconds);
    void SetLifeSecsLeft(int seconds);
    /// As if the player had earned so many in levels, until they are counted anew.
    void SetStars(int count);

    // ---- Dragons and zomblins (ConsoleCommands_Beings.cpp) ----
    void RelaxAll(bool on);
    void SleepAll(bool on);
    /// All dragons go to bed now, tired or not.
    void ForceSleep();
    void WakeAll();
    /// Whether dragons choose for themselves what to do.
    void ToggleAutonomy();
    /// Of each breed in the collection book, all dragons and eggs. Asks first.
    void SpawnAllDragons();
    // In a level that has a scenario for them.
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
    /// All tips come again.
    void ResetTutorial();

    // ---- Switches and the screen ----
    void ToggleMatching();
    void WorldMapFreePan();
    void ToggleChallengesTestMode();
    void ToggleAlwaysProgressionDupe();
    void SimulateAndroidBackButtonPress();
    /// All places of the world map are open, and can be seen.
    void ToggleLevelUnlocks();
    /// Also one that was shown before and comes only once.
    void ShowTutorial(const std::string& tip);
    void TryShowRatingDialog();
    void ToggleUI();
    /// See `ScreenshotSetCapture`.
    void CaptureScreenshots();
    void ToggleCameraDebug();
    void ShakeCamera(float amount, float seconds);
    void TimeScale(float factor);

    /// Acts on the developers' keys.
    void Update() override;

private:
    Map<std::string, Ptr<MatchObjectDefinition>> dataCache;  // taken out of the registry
};

/// The panel's second list, of one row.
struct SROptionsSuperRoot {
    static void CompleteLevel();
};
