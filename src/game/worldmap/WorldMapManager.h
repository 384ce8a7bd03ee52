#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class CameraManager;
class Component_NGUI_UITransition;
class LevelData;
class MapLocationDefinition;
class WorldMapLocation;

/// The scene in which the player chooses where to go: a pawn stands at the chosen place, the camera follows
/// it, and a won level lets out the places that it unlocks (WorldMapManager_Levels.cpp).
class WorldMapManager : public Singleton<WorldMapManager> {
public:
    using Location = Shared<MapLocationDefinition>;
    static constexpr float k_DOUBLE_CLICK_TIME = 0.6f;       // seconds
    static constexpr float k_LEVEL_COMPLETION_DELAY = 1.5f;  // until a won level lets its places out
    static constexpr float k_newLevelSlideOutAndPawnMoveSeconds = 0.75f;

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;
    static void Describe(Fields<WorldMapManager>& fields);

    // ---- The worlds ----
    /// The main world with towers in its way, for players whom the guide accompanies.
    static bool IsSecondVersion();
    /// Reads the levels that a world shows, ahead of its scene. Fails when its list can't be read.
    static Task<> TryLoadLevels(std::string worldName);
    /// The scene is there, and where the player was last.
    void OnWorldFinishedLoading();
    // Where the player was; each world has its own file.
    static void Save();
    static void Restore();

    // ---- Going to a place ----
    /// Moves there and shows what the level is about; a quick second tap enters it.
    void LevelClicked(const std::string& levelId);
    void LevelClicked(const Location& location);
    void LevelClickHome();
    void MoveToLevel(const std::string& levelId, bool onlyMove = false);
    void JumpToHighestUnlockedLevel();
    void ForcePawnToMostRecentLevel();
    void TeleportPawnTo(const std::string& levelId);
    void MovePawnTo(Vector2 world);
    /// Into the middle of what the level's panel leaves free.
    void MoveCameraTo(Vector2 world);
    /// One that was left under the view's edge, or under the buttons there, comes out.
    void ShowWhole(const Location& location);
    bool IsPawnAtLocation(const Location& location) const;
    static Vector2 GetLocationDefinitionPosition(const Location& location);
    static Location GetLocationForLevelID(const std::string& levelId);
    static bool IsLevelCompleted(const std::string& levelId);

    // ---- Markers of the scene; the other places have views (MapLocationViewMgr) ----
    /// For one that comes while the map is open. Twice is as good as once.
    void OpenLevel(Ref<WorldMapLocation> marker);
    bool IsCampHealing = false;  // then the camp's doesn't react to the finger that lies on it

    // ---- Entering levels, and what comes of a win (WorldMapManager_Levels.cpp) ----
    struct Entry {
        Ref<Component_NGUI_UITransition> uiTransitionerToHide;  // when the level's save has become useless
        Location mapLocation;
        uint64_t originItemID = 0;  // of the camp's object through which the player goes
        int additiveCost = 0;       // more than the level asks
    };
    /// Answers whether the level loads. From anywhere.
    static bool TryEnterLevelAndChargeProperEnergyCost(const std::string& levelId, const Entry& entry);
    /// Chalices for going on with a level: more for each time that he left it without an end, but never more
    /// than he can have.
    static int PriceToGoOn(const LevelData& level, int timesLeft, int additiveCost = 0);

    // ---- Towers ----
    // A level names the one that falls with its first win: its kind and a number, "camp_1". The kinds are
    // "camp", "star", "zozi", "chest" and "levelrewards"; one without towers is open.
    static bool AreAllTowersDestroyed(const std::string& type) { return GetRemainingTowers(type) <= 0; }
    static int GetRemainingTowers(const std::string& type);
    static std::string GetTowersDestroyedProgress(const std::string& type);
    static bool isWorldMapV2CampUnlocked() { return AreAllTowersDestroyed("camp"); }
    static bool IsZoziRescued() { return AreAllTowersDestroyed("zozi"); }
    /// Empty for a tower that no level names.
    static std::string GetLevelOfTower(const std::string& tower);
    /// The guide says which towers are next.
    static void ShowRaziQuestBubble();
    void OnRaziHudTap();

    std::string mostRecentLevelId;  // the last that was entered from this map

private:
    void ShowLevel(const std::string& levelId);
    Task<> EnableTaps();

    Task<> OnLevelComplete();
    static void TryShowRewardsDialog();
    static void TryShowRatingsDialog_AndClearLevelJustWonID();
    static void PrepareLocationChildrenForAppearance(const LevelData& level);
    void TriggerLocationChildrenAppearance(const Location& completed, const LevelData& level, bool tipActive);

    Ref<CameraManager> cameraManager;
    Rect bounds;           // where the view's middle must stay
    Ref<Node> markerPawn;  // stands at the chosen place, once the guide's level is won
    Ref<Node> levelContainer;
    List<Ref<WorldMapLocation>> worldMapLocations;
    std::string m_saveFile;  // of this world, also once the next is chosen
    double lastClickTime = 0;
    bool SceneLoaded = false;  // until then taps are refused
};
