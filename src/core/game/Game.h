#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Shared.h"

class DrawnObject;
class Level;
class SceneLoad;
enum class SyncType : int;
enum class TapBehaviorInput : int;

ENUM(GameStateID, GameLoad, LoadingLevel, LoadingWorldMap, LoadingFriendCamp, WorldMap, InLevel, InFriendCamp,
     Error)

/// Where the player is, and what the whole game asks about it. The one in the scene drives play: it comes
/// first in each frame.
class Game : public Component {
public:
    static constexpr int k_updateOrder = -1000;

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

    struct Statics {
        Statics();
        ~Statics();
        GameStateID GameState = GameStateID::GameLoad;
        bool IsChangingScenes = false;
        int SceneChangedTime = 0;  // scene changes so far
        bool IsPlayingGame = false, InLoginMode = true;
        int NumModalsShowingOnWorldMap = 0;
        int NumAndroidBackButtonHandlersShowing = 0;
        Shared<Level> CurrentLevel;  // none on the world map
        std::string m_nextLevelID;
        Shared<SceneLoad> SceneBeingLoaded;
        // A feature that waits for a choice on the board forbids all else: each answers true for no.
        List<Callback<bool(Ref<DrawnObject>)>> OnSelectFilters;
        List<Callback<bool(Ref<DrawnObject>, TapBehaviorInput)>> OnTapFilter;
        bool NeedShowChangeCampMusic = false;  // offers the camp's music when it next opens
        bool IsDataLoaded = false;
        /// Another save is there: whoever keeps what the saves hold reads it again. Registered before the
        /// login.
        Event<> reloadActions;
    };
    static Statics& S();

    static bool IsLoaded() { return S().IsDataLoaded; }
    // None of these is true without a level.
    static bool InAHomeArea();  // the main camp and every other one
    static bool InAwayLevel();  // all else: levels, event maps, challenges
    static bool InLevelOrHome() { return bool(S().CurrentLevel); }
    static bool InHomeCampArea();  // the main camp
    static bool InAnEventArea();
    static bool InAnEventArea_Type2_ScorePuzzle();
    static bool InAChallengeArea();
    /// A popup covers the level: nothing on the board moves.
    static bool IsModalShowingInLevel();
    static bool IsSimulationPaused() { return IsModalShowingInLevel(); }
    static bool InWorld() { return S().GameState == GameStateID::WorldMap; }
    /// Leaves the scene and opens the level in its own. Refused, logged, while another scene loads. A level
    /// that can't be opened ends play in the error scene.
    static void Request_LoadLevel(const std::string& levelID);
    /// Writes down where the player is. Nothing while something loads.
    static void SaveScene(SyncType syncType);
    /// The level is lost, unless it was decided already.
    static void Defeated();
    /// Another save is there now: all that the game remembers of the old one is read anew.
    static void ReloadFromSave();
    /// The saves can't go on: play ends in the error scene.
    void OnSyncError();
    static bool CanMakePurchase();
    /// Where rewards fly in: each time a little elsewhere.
    static Vector3 GetRewardPosition();
    /// The back key, or Escape, was released in this frame.
    static bool AndroidBackButtonOrESCPressed();

private:
    void UpdateAutoSave();

    float m_secondsSinceSave = 0;
};
