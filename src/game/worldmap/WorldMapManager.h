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

/// The scene in which the player chooses where to go: a pawn marks the chosen place, the camera follows it,
/// and a won level reveals the places that it unlocks (WorldMapManager_Levels.cpp).
class WorldMapManager : public Singleton<WorldMapManager> {
public:
    using Location = Shared<MapLocationDefinition>;
    static constexpr float k_DOUBLE_CLICK_TIME = 0.6f;       // seconds
    static constexpr float k_LEVEL_COMPLETION_DELAY = 1.5f;  // until a won level reveals its places
    static constexpr float k_newLevelSlideOutAndPawnMoveSeconds = 0.75f;

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;
    static void Describe(Fields<WorldMapManager>& fields);

    // ---- The worlds ----
    /// The main world with towers blocking the way, for players accompanied by the guide.
    static bool IsSecondVersion();
    /// Reads a world's levels before its scene opens. Fails if its list can't be read.
    static Task<> TryLoadLevels(std::string worldName);
    /// Call it once the scene and the player's last place are loaded.
    void OnWorldFinishedLoading();
    // Save and restore the player's place; each world has its own file.
    static void Save();
    static void Restore();

    // ---- Going to a place ----
    /// Moves there and shows the level's panel; a quick second tap enters it.
    void LevelClicked(const std::string& levelId);
    void LevelClicked(const Location& location);
    void LevelClickHome();
    void MoveToLevel(const std::string& levelId, bool onlyMove = false);
    void JumpToHighestUnlockedLevel();
    void ForcePawnToMostRecentLevel();
    void TeleportPawnTo(const std::string& levelId);
    void MovePawnTo(Vector2 world);
    /// Centres the place in the area that the level's panel leaves free.
    void MoveCameraTo(Vector2 world);
    /// Moves the view if the place is cut off, or hidden by buttons.
    void ShowWhole(const Location& location);
    bool IsPawnAtLocation(const Location& location) const;
    static Vector2 GetLocationDefinitionPosition(const Location& location);
    static Location GetLocationForLevelID(const std::string& levelId);
    static bool IsLevelCompleted(const std::string& levelId);

    // ---- Markers of the scene; the other places have views (MapLocationViewMgr) ----
    /// For a marker that appears while the map is open. Calling it twice does no harm.
    void OpenLevel(Ref<WorldMapLocation> marker);
    bool IsCampHealing = false;  // if so, the camp's marker only reacts to taps

    // ---- Entering levels, and the results of a win (WorldMapManager_Levels.cpp) ----
    struct Entry {
        Ref<Component_NGUI_UITransition> uiTransitionerToHide;  // hidden when the level's save is useless
        Location mapLocation;
        uint64_t originItemID = 0;  // of the camp's object through which the player enters
        int additiveCost = 0;       // in addition to the level's price
    };
    /// Returns whether the level loads. Works everywhere.
    static bool TryEnterLevelAndChargeProperEnergyCost(const std::string& levelId, const Entry& entry);
    /// The price in chalices for continuing a level: it rises each time that the player leaves without
    /// finishing, but is never more than they can hold.
    static int PriceToGoOn(const LevelData& level, int timesLeft, int additiveCost = 0);

    // ---- Towers ----
    // A level refers to the tower that falls with its first win by type and number: "camp_1". The types are
    // "camp", "star", "zozi", "chest" and "levelrewards"; a type without towers counts as open.
    static bool AreAllTowersDestroyed(const std::string& type) { return GetRemainingTowers(type) <= 0; }
    static int GetRemainingTowers(const std::string& type);
    static std::string GetTowersDestroyedProgress(const std::string& type);
    static bool isWorldMapV2CampUnlocked() { return AreAllTowersDestroyed("camp"); }
    static bool IsZoziRescued() { return AreAllTowersDestroyed("zozi"); }
    /// Empty if no level refers to the tower.
    static std::string GetLevelOfTower(const std::string& tower);
    /// Makes the guide say which towers are next.
    static void ShowRaziQuestBubble();
    void OnRaziHudTap();

    std::string mostRecentLevelId;  // the last one entered from this map

private:
    void ShowLevel(const std::string& levelId);
    Task<> EnableTaps();

    Task<> OnLevelComplete();
    static void TryShowRewardsDialog();
    static void TryShowRatingsDialog_AndClearLevelJustWonID();
    static void PrepareLocationChildrenForAppearance(const LevelData& level);
    void TriggerLocationChildrenAppearance(const Location& completed, const LevelData& level, bool tipActive);

    Ref<CameraManager> cameraManager;
    Rect bounds;           // where the middle of the view must stay
    Ref<Node> markerPawn;  // marks the chosen place, once the guide's level is won
    Ref<Node> levelContainer;
    List<Ref<WorldMapLocation>> worldMapLocations;
    std::string m_saveFile;  // of this world, even after another was chosen
    float m_aspect = 0;      // of the window, when the camera was last at rest
    double lastClickTime = 0;
    bool SceneLoaded = false;     // taps are ignored until then
    bool m_hasPawnMoved = false;  // since the map opened
};
