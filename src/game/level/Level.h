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

/// One visit to a level, to the camp or to an event map: from the map and the save that it is built from,
/// through play, to the win, the defeat or the reset that ends it.
class Level : public Object {
public:
    Level();
    ~Level() override;

    std::string ID;
    LevelData Data;
    bool LoadComplete = false;  // its board stands

    // ---- What the save keeps ----
    int Points = 0;
    uint64_t TotalPoints = 0;  // all that was ever gained
    float PlayerTime = 0;      // seconds of play
    bool LevelComplete = false;
    bool RewardsSavedToFile = false;  // the player has chosen what to take home
    int LevelStatus = 0;              // -1 after a defeat, -2 after a reset
    uint64_t LevelOrigin = 0;         // the camp's object through which the player came; 0 from the world map

    // ---- How it goes ----
    LevelStateID m_state = LevelStateID::NONE;
    LevelCompleteStateID m_completedState = LevelCompleteStateID::NONE;
    LevelDefeatedStateID m_defeatedState = LevelDefeatedStateID::NONE;
    ResettingStateID m_resettingState = ResettingStateID::NONE;
    float SessionDuration = 0;           // seconds of play in this visit
    int MusicStep = 0;                   // 1 once the second piece of music has begun
    List<Ref<Component>> ActivePausers;  // while there is any, nothing on the board moves

    /// Each frame while it is played.
    void Update();
    /// The only way into a win, a defeat or a reset. A level can only be won while it is played.
    void SetState(LevelStateID state);
    /// The player wants to go: he is told of his defeat at once, and needn't watch the rest.
    void HurryDefeat();
    /// The board may move, and the time of play runs.
    bool ShouldSimulateLevel() const;
    /// What happens still counts for goals. Once the land of a won level heals by itself, its stars stand.
    bool AllowGoalProgress() const;
    /// There is more of what wins it, or it can be used again: the next update asks whether that is enough.
    void AskForWin() { m_isWinInQuestion = true; }
    std::string GoalProgressInfo() const;
    /// Negative ones are taken away, down to 0.
    void UpdatePointsCount(int points, bool isBonusPoints = false);
    /// The wind soon brings something to do.
    void AllCampMonstersAsleep();
    /// With the next frame.
    void ForceAutoSave() { autoSaveElapsed += S().autoSaveInterval; }
    /// Cancelled when the visit ends. What is begun for this visit alone waits with it.
    CancelToken GetLevelEndCancellationTokenSource() const { return m_end.GetToken(); }
    bool IsHomeLevel() const { return IsHomeLevel(ID); }
    static bool IsHomeLevel(const std::string& name);

    /// At once, for who has all of its stars. They and his best time stand, so that the win counts no others.
    void WinAsBefore();
    /// What the player takes home is settled.
    void BringHomeMenuDone() { m_completedState = LevelCompleteStateID::ReturnToWorldMap; }

    // ---- Its start and end (Level_Loading.cpp) ----
    /// Builds the board from the packaged map and makes the level the current one. None, reported, when it
    /// can't be opened.
    static Shared<Level> Load(const std::string& name);
    static std::string GetLevelResourceName(const std::string& name) { return "Levels/" + name; }
    /// The maps that lie over a camp's first one; some are plots for sale.
    static constexpr int k_plotsForSale[] = {3, 4, 5, 6, 7};
    static std::string GetPlotResourceName(const std::string& name, const std::string& plot) {
        return GetLevelResourceName(name + " - Add " + plot);
    }
    static List<std::string> GetAdditiveMapResourceNames(const std::string& name,
                                                         const List<int>& ownedPlots);
    void LoadComplete_StartPlaying();
    void TriggerLevelStart();
    /// Called by `LevelUtils::EndLevel` alone. Later calls do nothing.
    void TriggerLevelEnd(EnumLevelEndStatus status);
    bool HasEnded() const { return m_end.IsCancelled(); }
    /// The tip of its beginning comes first, if it has one; then the music. Answers whether a tip is shown.
    bool ShowLevelStartTipAndStartMusic();
    void TomeTipFinishedShowing();
    void StartMusic();

    // ---- Its save (Level_Saving.cpp) ----
    /// Whether the player left it in the middle; the camp is always in the middle.
    static bool LevelSaveFileExists(const std::string& id);
    bool WasTakenUpAgain() const { return bool(m_kept); }
    /// None for a level that was never saved, or whose save can't be read. Throws for such a camp: it must
    /// not begin anew.
    static std::shared_ptr<const SaveData_Level> LoadSaveFileWithID(const std::string& id);
    // The version of the map that it was saved on, -1 without a save, and of the present one.
    static int GetSaveFileMapVersion_IfSaveExists(const std::string& id);
    static int GetMostCurrentMapVersionNumber(const std::string& id);
    /// Whether the save can be taken up again.
    static bool IsSaveFileMapVersionCurrent(const std::string& id);
    static void DeleteSaveFileAndBackup(const std::string& id);
    SaveData_Level GetSaveDataObject() const;
    /// What the map and the menus show of the camp.
    SaveData_HomeStats GetHomeStatsSaveDataObject() const;

    // ---- Rewards that wait for the camp or an event (Level_Rewards.cpp) ----
    /// Those that lie on the board in bubbles now, until a save has taken them out of the list.
    std::shared_ptr<SaveData_BringHome> DroppedRewards;
    static Ref<DrawnObject> CreateLevelLootOrb(const List<SaveData_DrawnObject>& objects);
    static Ref<DrawnObject> CreateLootOrb(const List<std::string>& prefabNames, CreateReason reason);
    static void DropLevelLootOrb(Ref<DrawnObject> orb);
    /// From where it is to the middle of the screen, or beside the bubbles there.
    static void SwoopOrbIntoView(Ref<DrawnObject> orb);

    struct Statics {
        float autoSaveInterval = 60;  // seconds
        bool UnlockedAnyCamps = false;
        Timer TimeUntilCanReplayDiscoverySound{0};
        // In the camp's save.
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
    bool m_isWinInQuestion = true;     // also with what was loaded
    bool m_isVictoryRepeated = false;  // the game was closed during it
    CancelSource m_end;
    std::unique_ptr<WindLoot> m_windLoot;
    std::shared_ptr<const SaveData_Level> m_kept;  // what the save holds for parts that nobody has taken
};
