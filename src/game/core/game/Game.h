#pragma once
#include <memory>

#include "core/game/PlayState.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

class DrawnObject;
class Level;
class ZoFriendCamp;
enum class SyncType : int;
enum class TapBehaviorInput : int;

/// What is on the screen; SCENE_SWITCH while the next scene loads.
ENUM(SceneID, APP_LOADER, GAME_LOADER, SCENE_SWITCH, Scene_Level, Scene_WorldMap, Scene_Camp, Scene__Error,
     Scene__Login, Scene_WorldMapXMas)

/// The root of play: where the player is, and what the whole game needs to know about it. Its only component
/// is created with the game loader and stays until the process ends. It updates first in each frame.
class Game : public Component {
public:
    static constexpr int k_updateOrder = -1000;
    static constexpr const char* LegacyWorldName = "Legacy";
    static constexpr const char* k_firstHeadIcon = "Grass";

    /// None before the login has led to the game loader.
    static Ref<Game> Instance();

    void Awake() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    /// The device's clock may be set while the game runs, or the device may have slept. Must run first in a
    /// frame: timers that trust a wrong clock end at once.
    static void WatchClock();
    static void Describe(Fields<Game>& fields);

    struct Statics : PlayState {
        Statics();
        ~Statics();
        SceneID m_currentScene = SceneID::APP_LOADER;
        /// Never SCENE_SWITCH. Given; nothing in the game reads it.
        SceneID m_previousScene = SceneID::APP_LOADER;
        int SceneChangedTime = 0;       // scene changes so far
        bool IsChangingScenes = false;  // from the request until the old scene is gone
        bool IsShuttingDown = false;
        bool IsPlayingGame = false;  // the player's saves are open
        bool PausedByPlayer = false;
        int NumModalsShowingOnWorldMap = 0;
        int NumAndroidBackButtonHandlersShowing = 0;

        Shared<Level> CurrentLevel;                 // none on the world map
        std::string m_nextLevelID;                  // the one being loaded, or the last one that was
        std::string m_mostRecentLevelID;            // the last one that could be opened
        std::string m_mostRecentHomeID;             // empty until a camp is known
        std::string GamePreviouslyExitedOnLevelID;  // where the last run of the game ended
        bool DeleteCurrentLevel = false;            // it is over or was reset, so nothing of it is saved
        std::string headIcon = k_firstHeadIcon;     // the breed whose head the player chose
        uint64_t m_levelOriginGUID = 0;             // the camp's object through which the player leaves
        // For the world map, to show the result.
        std::string m_levelJustWon, m_levelIDJustCompletedForFirstTime;

        // A feature that waits for a choice on the board forbids everything else: each returns true to
        // refuse. Select filters are cleared with the scene.
        List<Callback<bool(Ref<DrawnObject>)>> OnSelectFilters;
        List<Callback<bool(Ref<DrawnObject>, TapBehaviorInput)>> OnTapFilter;
        bool ScrollLock_SavedState = false;    // the player wants the camera to stay
        bool NeedShowChangeCampMusic = false;  // offers the camp's music when it next opens
        /// Another save was loaded: listeners must forget everything from the old one.
        Event<> reloadActions;
    };
    static Statics& S();

    // ---- Where the player is. All false without a level ----
    static bool InAHomeArea();  // the main camp or any other
    static bool InAwayLevel();  // everything else: levels, event maps, challenges
    static bool InLevelOrHome() { return bool(S().CurrentLevel); }
    static bool InHomeCampArea();  // the main camp
    static bool InAnEventArea();
    static bool InAHomeOrEventArea() { return InHomeCampArea() || InAnEventArea(); }
    static bool InAnEventArea_Type1_ResourceCollection();
    static bool InAnEventArea_Type2_ScorePuzzle();
    static bool InAChallengeArea();
    static bool IsModalShowingInLevel();  // a popup covers it
    /// Whether everything on the board stands still.
    static bool IsSimulationPaused();

    static bool InWorld() { return S().GameState == GameStateID::WorldMap; }
    static bool IsLegacyWorld();
    static bool IsLoaded() { return S().IsDataLoaded; }
    /// Whether the board, if any, will stay for a while, so that things can be delivered there.
    static bool IsSettled();
    static bool IsCampUnlocked() { return !S().m_mostRecentHomeID.empty(); }
    static bool CanMakePurchase();
    /// Whether the finger can't move the camera.
    static bool ScrollLockActive();
    /// Where rewards fly in, at slightly varying places.
    static Vector3 GetRewardPosition();
    /// Whether the back key or Escape was released in this frame.
    static bool AndroidBackButtonOrESCPressed();

    // ---- Going elsewhere (Game_Scenes.cpp): what is left is on disk before the new scene loads ----
    /// Does nothing during a scene change. If the level can't be opened, this leads to the world map. Its
    /// price in chalices is only paid once it is open, so that no save has one without the other.
    static void LoadLevel(const std::string& levelID, int price = 0);
    /// Without a world map, or while it can't be shown, this leads to the camp.
    static void Request_LoadWorldMap();
    /// For looking at another player's camp.
    static void Request_LoadFriendCamp(std::shared_ptr<const ZoFriendCamp> camp);
    /// For when the board no longer counts.
    static void Request_LoadWorldMap_WithoutSave();
    /// The camp visited last.
    static void Request_LoadHome(bool fallbackToWorld);

    // ---- Saving, and the end (Game_Saving.cpp) ----
    /// Saves where the player is and what they have; nothing new while something is loading. Without
    /// `asyncSave`, this and all earlier saves are on disk when it returns.
    static Task<> SaveCurrentSceneAndPlayerData(bool asyncSave);
    /// For when another save has been loaded: everything remembered from the old one is read again.
    static void ReloadFromSave();
    /// Asks first.
    static void Quit();
    /// Tells the player why, by a term, and ends the game.
    static void QuitGame(const std::string& reason);
    /// For saves that can't be opened: play never begins.
    static void ShowFatalFailurePopup();
    /// For saves that can't go on: play ends in the error scene, and nothing more is saved.
    static void EndPlay(const std::string& code, const std::string& message);
    static void OnSyncError();

    /// Call it when the level is won or lost. Ignored if that is already decided.
    static void LevelCompleted();
    static void Defeated();

    // ---- Questions after a first win (Game_Questions.cpp), if `SROptions::AskAfterWins` is on ----
    /// False if it didn't ask; players are asked once per run.
    static bool TryShowRatingDialog();
    /// Only asks the player while the device blocks reminders of the game.
    static void TryAskForNotificationPermission();
    static void ShowSimpleAppRateFlowiOS();

    /// Asks the server for settings, such as how often to save.
    static Task<> UpdateRemoteApplicationSettings();

private:
    void CountMinutes();
    void WatchSaves();
    static void DistrustClock();

    void OnSceneLoaded(std::string name, int index);

    static void SaveCurrentScene(SyncType syncType);
    static void TrySaveLevel_OrResetCompletedLevel(SyncType syncType);
    static void DeleteCurrentLevelNow(Level& level);
    void OnPause(bool isPaused);
    void RunShutdownTasks();
    static Task<> AskToQuit();
    static Task<> TellAndQuit(std::string reason);
    static void QuitByChangeOfUser();

    Ref<Node> fatalFailurePopup;
    float m_unsavedSeconds = 0;  // seconds of play
    float m_openSeconds = 0;     // seconds in this minute
    double m_clockStart = 0;
    int m_lastSaveFrame = 0;
    double m_nextTime = 0;  // when the time is stored next
    bool m_didFirstSceneLoad = false;
};
