#pragma once
#include <memory>
#include <string>

#include "engine/core/Cancel.h"
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "foundation/Timer.h"
#include "level/LevelData.h"

class DrawnObject;
class MapData;
class WindLoot;
struct ChallengeLevelData;
struct SaveData_BringHome;
struct SaveData_DrawnObject;
struct SaveData_HomeStats;
struct SaveData_Level;
enum class BringHomeType : int;
enum class CreateReason : int;
enum class EnumLevelEndStatus : int;

ENUM(LevelStateID, NONE, Playing, Complete, Defeat, Resetting)
ENUM(LevelCompleteStateID, NONE, PauseBeforeHealDeadLand, HealDeadLand, BringDeadThingsToLife,
     CreateLifeOnEmptyTiles, UnSummon, LevelWinBanner, PauseBeforeLevelStatsScreen, StarTally, PointsTally,
     BringHomeMenu, ReturnToWorldMap)
ENUM(LevelDefeatedStateID, NONE, SummonOnslaught, ShowDefeatHeadline, CameraFade, ReturnToWorldMap)
ENUM(ResettingStateID, NONE, StartReset, PauseBeforeExit, ResetAndExit)

/// One visit to a level, to the camp or to an event map: from the map and save that it is built from, through
/// play, to the win, defeat or reset that ends it.
class Level : public Object {
public:
    Level();
    ~Level() override;

    std::string ID;
    LevelData Data;
    bool LoadComplete = false;  // its board is complete

    // ---- What the save keeps ----
    int Points = 0;
    uint64_t TotalPoints = 0;  // everything ever gained
    float PlayerTime = 0;      // seconds of play
    bool LevelComplete = false;
    bool RewardsSavedToFile = false;  // the player has already chosen what to take home
    int LevelStatus = 0;              // -1 after a defeat, -2 after a reset
    uint64_t LevelOrigin = 0;         // the camp's object through which the player came; 0 from the world map

    // ---- How it goes ----
    LevelStateID m_state = LevelStateID::NONE;
    LevelCompleteStateID m_completedState = LevelCompleteStateID::NONE;
    LevelDefeatedStateID m_defeatedState = LevelDefeatedStateID::NONE;
    ResettingStateID m_resettingState = ResettingStateID::NONE;
    float SessionDuration = 0;           // seconds of play in this visit
    int MusicStep = 0;                   // 1 once the second piece of music has begun
    List<Ref<Component>> ActivePausers;  // while there are any, nothing on the board moves

    /// Called every frame while it is played.
    void Update();
    /// Begins a win, a defeat or a reset. A level can only be won while it is played.
    void SetState(LevelStateID state);
    /// For players who want to leave: tells them of their defeat at once, without the rest of the scene.
    void HurryDefeat();
    /// Whether the board moves and play time runs.
    bool ShouldSimulateLevel() const;
    /// Whether what happens still counts for goals. Once a won level's land heals by itself, its stars are
    /// final.
    bool AllowGoalProgress() const;
    /// There is more of what wins it, or some can be used again: the next update checks if it is enough.
    void AskForWin() { m_isWinInQuestion = true; }
    std::string GoalProgressInfo() const;
    /// Negative points are subtracted, down to 0.
    void UpdatePointsCount(int points, bool isBonusPoints = false);
    /// Makes the wind bring something to do soon.
    void AllCampMonstersAsleep();
    /// Saves in the next frame.
    void ForceAutoSave() { autoSaveElapsed += S().autoSaveInterval; }
    /// Cancelled when the visit ends. Use it for waits that only matter to this visit.
    CancelToken GetLevelEndCancellationTokenSource() const { return m_end.GetToken(); }
    bool IsHomeLevel() const { return IsHomeLevel(ID); }
    static bool IsHomeLevel(const std::string& name);

    /// Wins at once, for players who already have all its stars. Stars and best time stay as they are.
    void WinAsBefore();
    /// The player has decided what to take home.
    void BringHomeMenuDone() { m_completedState = LevelCompleteStateID::ReturnToWorldMap; }

    // ---- Its start and end (Level_Loading.cpp) ----
    /// Builds the board from the packaged map and makes this the current level. None
    /// (reported) if that fails.
    static Shared<Level> Load(const std::string& name);
    static std::string GetLevelResourceName(const std::string& name) { return "Levels/" + name; }
    /// Maps placed over a camp's first one; some are plots for sale.
    static constexpr int k_plotsForSale[] = {3, 4, 5, 6, 7};
    static std::string GetPlotResourceName(const std::string& name, const std::string& plot) {
        return GetLevelResourceName(name + " - Add " + plot);
    }
    static List<std::string> GetAdditiveMapResourceNames(const std::string& name,
                                                         const List<int>& ownedPlots);
    void LoadComplete_StartPlaying();
    void TriggerLevelStart();
    /// Usually called by `LevelUtils::EndLevel`, which also tells the analytics. Later calls do nothing.
    void TriggerLevelEnd(EnumLevelEndStatus status);
    bool HasEnded() const { return m_end.IsCancelled(); }
    /// First the level's opening tip, if it has one, then the music. Returns whether a tip is shown.
    bool ShowLevelStartTipAndStartMusic();
    void TomeTipFinishedShowing();
    void StartMusic();

    // ---- Its save (Level_Saving.cpp) ----
    /// Whether the player left in the middle of it; for the camp that is always so.
    static bool LevelSaveFileExists(const std::string& id);
    bool WasTakenUpAgain() const { return bool(m_kept); }
    /// None if the level was never saved, or its save can't be read. Throws for such a camp:
    /// it must not start over.
    static std::shared_ptr<const SaveData_Level> LoadSaveFileWithID(const std::string& id);
    // The version of the map that it was saved on (-1 without a save), and the current one.
    static int GetSaveFileMapVersion_IfSaveExists(const std::string& id);
    static int GetMostCurrentMapVersionNumber(const std::string& id);
    /// Whether the save can be continued.
    static bool IsSaveFileMapVersionCurrent(const std::string& id);
    static void DeleteSaveFileAndBackup(const std::string& id);
    SaveData_Level GetSaveDataObject() const;
    /// What the map and the menus show about the camp.
    SaveData_HomeStats GetHomeStatsSaveDataObject() const;

    // ---- Rewards that wait for the camp or an event (Level_Rewards.cpp) ----
    /// Rewards now on the board in bubbles, until a save has removed them from the list.
    std::shared_ptr<SaveData_BringHome> DroppedRewards;
    static Ref<DrawnObject> CreateLevelLootOrb(const List<SaveData_DrawnObject>& objects);
    static Ref<DrawnObject> CreateLootOrb(const List<std::string>& prefabNames, CreateReason reason);
    static void DropLevelLootOrb(Ref<DrawnObject> orb);
    /// Moves it to the middle of the screen, or beside the bubbles there.
    static void SwoopOrbIntoView(Ref<DrawnObject> orb);
    /// Returns the wanted place, or one on the nearest land or next to the bubbles there. Move the bubble
    /// there at once, because later ones keep away from where it is.
    static Vector2 PlaceForOrb(Ref<DrawnObject> orb, Vector2 wanted);

    struct Statics {
        float autoSaveInterval = 60;  // seconds
        bool UnlockedAnyCamps = false;
        Timer TimeUntilCanReplayDiscoverySound{0};
        // Stored in the camp's save.
        List<uint64_t> ProgressionDupeIdList;  // the cases that hold an offer
        List<int64_t> GiftIdList;
    };
    static Statics& S() { return Static<Statics>(); }

private:
    void Construct(MapData map);
    void LoadSaveFileIntoMemoryIfExists(const MapData& map);
    void RestoreGoals();
    void InitWithSaveFileData();
    void BringHomeItems_CheckForAndDrop();
    void BringEventItems_CheckForDrop();

    void Update_Playing();
    void Update_Complete();
    void Update_Defeat();
    void Update_Resetting();
    // The win (Level_Victory.cpp)
    void BeginVictory();
    void SendDragonsHome();
    void Update_Complete_Points();
    void ChooseWhatToTakeHome();
    Task<> OfferToDoubleReward(ChallengeLevelData stage);
    void CountWin();
    void Leave();

    struct Victory;
    std::shared_ptr<Victory> m_victory;
    Timer m_stateDelay;
    float autoSaveElapsed = 0;
    bool m_startedMusic = false, m_hasStarted = false, m_isLeaving = false;
    bool m_isWinInQuestion = true;     // true at first, for objects that were loaded
    bool m_isVictoryRepeated = false;  // the game was closed during the win
    CancelSource m_end;
    std::unique_ptr<WindLoot> m_windLoot;
    std::shared_ptr<const SaveData_Level> m_kept;  // the save's values for parts that nobody has claimed
};
