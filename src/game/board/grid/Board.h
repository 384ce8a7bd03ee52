#pragma once
#include <memory>
#include <vector>

#include "board/fog/FogMap.h"
#include "board/grid/CellList.h"
#include "board/grid/MapData.h"
#include "board/grid/MetaCell.h"
#include "engine/core/Callback.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class Component_FilledWithDeath;
class Level;
class QuadTree2D;
struct SaveData_Board;
struct SaveData_DrawnObject;

/// Which candidates are considered: all within the radius, or only those in the nearest ring that has any.
ENUM(CellProximitySearchTypeID, RandomFromAll, PreferCloser, Max)
ENUM(CellAdjacencySearchTypeID, PreferAdjacent, AllowAll)
ENUM(DeadCellSearchID, Any, NeedsHealing)

/// A footprint covers a hole, and there is no other place for its object.
struct NoneMetaCellException : Error {
    NoneMetaCellException(int x, int y) : Error("there is a hole in the board"), x(x), y(y) {}
    int x, y;
};

/// What to search for near a place: `{.width = 2, .height = 2, .anchor = point}`.
struct MetaCellSearch {
    int width = 1, height = 1;            // of the footprint
    Vector2 anchor;                       // the search starts at the nearest cell
    int innerWidth = 1, innerHeight = 1;  // size of what already stands there
    bool allowOverlapOfCenter = true;
    int maximumRadius = -1;  // in rings; -1 reaches the whole board
    CellProximitySearchTypeID type = CellProximitySearchTypeID::PreferCloser;
    CellAdjacencySearchTypeID adjacency = CellAdjacencySearchTypeID::AllowAll;
    bool allowDead = false, allowOccupied = false, allowSticky = true;
    bool skipOverlaid = false;  // skips footprints where something was dropped to merge
};

/// The isometric ground on which a level is played: its cells, what stands on them, what is dead or foggy.
class Board : public Singleton<Board> {
public:
    Board();
    ~Board() override;
    void OnDestroy() override;
    static void Describe(Fields<Board>& fields);

    // ---- The grid. Cell (x, y) reaches from grid point (x, y) to (x + 1, y + 1) ----
    /// x runs right and slightly up, y left and up.
    static constexpr Vector2 MapGridToWorld(float x, float y) { return {A * x + B * y, C * x + D * y}; }
    static constexpr Vector2 MapGridToWorld(Vector2 grid) { return MapGridToWorld(grid.x, grid.y); }
    static constexpr Vector2 MapWorldToGrid(Vector2 world) {
        return {(world.x * D - world.y * B) / AD_minus_BC, (world.y * A - world.x * C) / AD_minus_BC};
    }
    /// Given; nothing in the game uses it. Positions from one cell to the right, continuing in the row below
    /// after each full row. 0: a single row.
    static std::vector<Vector3> GetPositionLine(int startX, int startY, int rowLength, int count);
    int Width() const { return m_cells.Width(); }
    int Height() const { return m_cells.Height(); }
    bool InBounds(int x, int y, bool checkHoles = false) const;
    bool InBounds_WorldSpace(Vector2 world, bool checkHoles = false) const;
    /// Also allows 3 cells beyond the edge, for objects that need no cell.
    bool InWideBounds_WorldSpace(Vector2 world) const;
    bool OverNullCell(int x, int y) const { return !m_cells.Get(x, y); }
    /// None outside the board and for holes, reported on request.
    Ref<Cell> GetCell(int x, int y, bool reportOutOfBounds = false, bool reportHole = false) const;
    Ref<Cell> GetCell(Vector2 world, bool reportOutOfBounds = false, bool reportHole = false) const;
    Vector2 Center() const { return m_bounds.Center(); }
    const Bounds& WorldBounds() const { return m_bounds; }
    float CenterX() const { return Center().x; }
    float CenterY() const { return Center().y; }

    // ---- The level ----
    /// Builds the board from the map and, if the level was played before, from its save.
    void LoadNewBoard(Ref<Level> level, MapData map);
    /// Adds land to an existing board. Relink all cells afterwards.
    void AdditivelyAddBoardLayerFromData(MapTileLayerID layer, const MapData& map);
    /// Adds one of the player's dragons from its record. If it can't be created, it stays in the save.
    void LoadOwnedDragon(const SaveData_DrawnObject& record);
    /// For a place whose fog has cleared.
    void LoadCellDuringGameplay_Unfogged(int x, int y);
    /// The other places covered by a larger object at this one, whose fog must clear first. None if it
    /// would leave the board.
    List<IntCoordinate2D> Fog_PreLoadCellEntity_GetDependentCellCoords(int x, int y) const;
    void SetAllCellDirectionalLinks();
    SaveData_Board GetSaveDataObject() const;
    /// On small boards, objects appear with a little jump.
    bool PlayObjectAppearAnimsOnLoad() const { return m_totalCellCount < 151; }

    Ref<Level> m_ownerLevel;
    MapData m_mapData;
    FogMap m_fogMap;
    List<std::string> LevelEggPrefabNames;  // the eggs that the map places, each once
    Grid<char> CellsThatHadSaveDataWithLastLoad;
    int m_totalCellCount = 0;  // without holes, but including places under fog
    int MonsterCntInLoading = 0;

    // ---- Cells by state, kept up to date by the cells ----
    CellList AllCells;
    CellList LivingCells, DeadCells;
    CellList EmptyCells;        // including dead ones
    CellList EmptyLivingCells;  // excluding locked keyholes
    CellList OutterRingCells, OutterRingDeadCells;

    /// The caller must initialise it.
    Ref<Component_FilledWithDeath> AddDeathComponentToCell(Ref<Cell> cell);
    void RemoveDeadCell(Ref<Cell> cell);
    /// Immediately revives cells that need no more life: saves don't store what they would still give.
    void FinishHealing();

    // ---- One cell near a place ----
    Ref<Cell> GetCellNear(Vector2 world) const;
    /// Clockwise from the upper left corner.
    List<Ref<Cell>> GetCellRing(Ref<Cell> center, int radius) const;
    int MaxCellCountToEdgeOfBoardFrom(Ref<Cell> cell) const;
    /// The place itself when no cell is free. A radius below 0 reaches the whole board.
    Vector2 GetEmptyWorldPointNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                                   bool allowDeadCells) const;
    List<Ref<Cell>> GetCellListNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                                    bool allowDeadCells, int maximumCount) const;
    /// For a group of objects; removes those that are already near from the list.
    List<Ref<Cell>> GetEmptyCellListNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                                         bool allowDeadCells, Ptr<MatchObjectDefinition> definition,
                                         List<Ref<DrawnObject>>& objects) const;
    /// Nearest first; empty if no cell is dead.
    List<Ref<Cell>> GetDeadCellsClosestTo(Vector2 world, int count, DeadCellSearchID type);

    // ---- Chance ----
    using CellFilter = Callback<bool(Ref<Cell>)>;
    Ref<Cell> GetRandomEmptyCell(const CellFilter& filter = {}) const;
    MetaCell GetRandomEmptyMetaCellWith1X1(const CellFilter& filter = {}) const;
    Ref<Cell> GetRandomLivingCell(bool preferEmpty) const;
    Ref<Cell> GetRandomEmptyLivingCell() const;
    /// Where four cells meet, away from the edge.
    Vector2 GetRandomPointOnInternalGridJoint() const;

    // ---- Footprints ----
    bool WouldMetaCellBeOutOfBounds_OrOverNullCell(int x, int y, int width, int height,
                                                   OOBErrorTypeID errors) const;
    /// The one centred nearest to the place. If that covers a hole, the nearest that doesn't, or
    /// `NoneMetaCellException`.
    MetaCell GetMetaCell_CenteredOn(Vector2 world, int width, int height, bool reportHole = false,
                                    bool throwOverHole = false) const;
    MetaCell GetMetaCell_CenteredOn(Vector2 world, Ref<DrawnObject> object, bool reportHole = false) const;
    MetaCell GetClosestMetaCellToScreenCenter() const;
    List<MetaCell> GetMetaCellRing(const MetaCellSearch& search, Ref<Cell> anchor, int radius) const;
    List<MetaCell> GetMetaCellsNear(const MetaCellSearch& search) const;
    /// A random match, if there is any.
    MetaCell GetMetaCellNear(const MetaCellSearch& search) const;
    /// Around another footprint.
    MetaCell GetEmptyMetaCellNear(const MetaCell& around, MetaCellSearch search) const;

    // ---- Whether there is room ----
    bool BoardTooFullFor(Ptr<MatchObjectDefinition> definition) const;
    bool BoardTooFullFor(const std::string& prefabName) const;
    bool BoardTooFullForBeingToMakeNewObjects() const { return EmptyLivingCells.Count() < 6; }
    bool BoardTooFullForBeingToHarvest() const { return EmptyLivingCells.Count() < 4; }
    bool BoardTooFullForCount(int count) const { return count >= EmptyLivingCells.Count(); }

    // ---- Questions about the whole board ----
    /// Encloses the middles of all cells, and on request of places under fog.
    Bounds GetLand(bool withFog) const;
    List<MetaCell> GetMetaCellsWithOccupantOfType(Ptr<MatchObjectDefinition> definition,
                                                  bool allowDeadCells) const;
    /// With a position of 0 or more, only those nearest to it in the chain.
    List<MetaCell> GetMetaCellsWithOccupantOfSameChainAs(const std::string& chainName,
                                                         int chainPositionToBiasToward,
                                                         bool allowDeadCells) const;
    /// Registers objects that need no cell with the cell below them.
    void UpdateOffGridMatchLocations(const List<Ref<DrawnObject>>& objects) const;
    struct LandHealth {
        int unhealed = 0, healed = 0, fogged = 0;
    };
    LandHealth SetLandHealthStats() const;
    int GetHealedCellCount() const { return SetLandHealthStats().healed; }
    int GetInitialHealedCellCount() const { return _initialHealedCellCount; }
    bool IsAllLandHealed_ExcludingFoggedPremium() const;

    // ---- Keyholes and repairs, for tools (Board_Keyholes.cpp) ----
    /// What a keyhole needs, and which things of that chain are on the board.
    struct KeyHolePrefab {
        Ref<DrawnObject> keyHole;  // the shape of the key
        Ref<DrawnObject> prefab;   // a key that is on the board already
        std::string chainName;
        Map<int, int> chainInfo;  // how many things of the chain exist, by their position in it

        std::string GetChainInfo() const;
    };
    /// For all locked keyholes, by the names of their keys.
    Map<std::string, KeyHolePrefab> QueryKeyHole() const;
    void ReCreateKeyHole();
    /// Removes one object of that kind: from a loot orb that holds nothing else, otherwise the newest. If an
    /// object to keep is given, none on dead land is taken.
    static void RemoveDrawn(Ptr<MatchObjectDefinition> definition, Ref<DrawnObject> object);
    Task<> UnlockAllKeyHole();
    /// Moves things on dead land into loot orbs, and puts the map's own things in their place.
    Task<bool> FixDeathCell();
    /// Restores what the map has under that fog. Things that stand there now go into loot orbs.
    void RecreateEntitiesUnderTargetGroup(const List<FogGroupID>& groups);

    // ---- Effects and signs ----
    void PlayEffect(const std::string& prefabName, Vector2 place) const;
    void TryAddLevelDyingVFX() const;
    void TryRemoveLevelDyingVFX() const;
    static Ref<Node> InWorldUIRoot(bool isNeeded = true);
    static Ref<Node> InWorldUIRootFlyingShadow();
    /// An interface sign on the board.
    static Ref<Node> CreateInWorldUI(const std::string& prefabName, Vector2 place);

    /// Registers work fog whose key is on the board.
    void AddWorkFogArea(FogGroupID group) { m_existsKeyHoleFogGroups.Add(group); }
    bool IsWorkKeyExist(FogGroupID group) const { return m_existsKeyHoleFogGroups.Contains(group); }

    bool UseQuadTree = true;
    // For developers.
    Ptr<const QuadTree2D> CellTree() const { return m_quadTree2DCellWorld.get(); }
    void LogTotalDeadTilePoints() const;

private:
    static constexpr float A = 1.202107f, B = -0.49975f, C = 0.261094f, D = 0.60745f,
                           AD_minus_BC = 0.8607016f;

    static bool LoadedFromSave();
    void LoadBoardLayerFromData(MapTileLayerID layer, bool skipPositionsWithSaveData);
    void LoadCellFromMapData(Ptr<TiledTile> tile, int x, int y, MapTileLayerID layer);
    void LoadCellFromMapData_Death(Ptr<TiledTile> tile, int x, int y);
    void LoadCellFromMapData_Entities(Ptr<TiledTile> tile, int x, int y);
    void GatherEggDataFromMapEntitiesLayer();
    void LoadFromSave_DeathLayer();
    void LoadOwnedDragons();
    void LoadFromSave_EntitiesLayer();
    void LoadFromSave_EntitiesLayer_SingleEntity(SaveData_DrawnObject& record);
    bool IsShapeOfKey(const MetaCell& footprint, const MatchObjectDefinition& kind) const;
    void SurveySavedCells();
    void FixCampVer1();
    void LockInBounds();
    void EliminateOverlap();
    void FinishBoardCreation();
    void SetCameraPositionIfNecessary();
    void CreateCell(Ptr<TiledTile> ground, int x, int y);
    void SetCellDirectionalLinks(int x, int y);
    List<Ref<Cell>> GetOutterCellRing() const;
    /// The first cell from a start along one of the four directions.
    Ref<Cell> GetFirstCellInLine(int startX, int startY, int xDelta, int yDelta) const;
    /// A radius below 0 reaches the whole board.
    Ref<Cell> GetEmptyCellNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                               bool allowDeadCells) const;
    MetaCell GetMetaCell(int x, int y, int width, int height) const {
        return MetaCell(x, y, width, height, OOBErrorTypeID::SuppressErrors);
    }

    bool m_cameraLocationFoundInMapFile = false;
    int _initialHealedCellCount = 0;
    Grid<Ref<Cell>> m_cells;
    Bounds m_bounds, m_boundsWideForOffGridObjects;
    // The middles of cells; null if the board is too large for them.
    std::unique_ptr<QuadTree2D> m_quadTree2DCellWorld, m_quadTree2DDeadWorld;
    List<FogGroupID> m_existsKeyHoleFogGroups;
};
