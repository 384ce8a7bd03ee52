#pragma once
#include <optional>

#include "board/grid/MetaCell.h"
#include "data/FogGroupID.h"
#include "engine/core/Component.h"
#include "engine/core/Static.h"
#include "foundation/Timer.h"
#include "objects/PrefabDB.h"

class Component_FilledWithDeath;
class Component_KeyObject;
class Component_ProgressMeter;
struct DeadLevel;
struct SaveData_Cell;

/// One square of the board. It knows what stands on it, whether it is dead, and what it unlocks. Matches of
/// like objects are found by walking from cell to cell.
class Cell : public Component {
public:
    static constexpr float k_deadingMeterTimout = 3;  // seconds

    struct Statics {
        List<Ref<Cell>> workKeyCells;  // as loaded from a save
    };
    static Statics& S() { return Static<Statics>(); }

    // ---- Set by its template ----
    Ptr<Sprite> DeadGround;                      // instead of a living one without colours
    std::optional<Vector2> VerticalFaceLocator;  // where the board's side goes; without it, there is none
    Ptr<Template> VerticalFacePrefabOverride;
    List<Vector2> TuftLocators;  // at the edges: up, right, down, left
    List<Ptr<Template>> TuftPrefabs;
    bool IsSticky = false;  // its occupant can't be dragged away

    // ---- Place ----
    int m_xIndex = 0, m_yIndex = 0;
    int m_number = 0;                         // its number, counted as the board's cells were made
    Ref<Cell> m_left, m_right, m_up, m_down;  // none where there is a hole
    bool IsOutterRingCell = false;

    void Initialize(Ref<Board> board, int x, int y);
    /// Shows the board's sides and tufts where no neighbour hides them.
    void InitWallsAndTufts();
    float X() const { return Center().x; }
    float Y() const { return Center().y; }
    Vector2 Center() const { return GetNode()->Position(); }
    Bounds DrawnBounds() const;
    bool ContainsPoint(Vector2 world) const;
    int GetDistance(const Cell& target) const;  // counted in rings
    std::string UniqueCellID() const;
    std::string ToString() const;
    /// Shows the ground as dead as given; none for living ground.
    void ShowGround(const DeadLevel* death);
    void HighlightRed();
    void Unhighlight();
    bool HighlightedRed() const { return m_redHighlight && m_redHighlight->IsActiveSelf(); }

    // ---- Occupants ----
    Ref<DrawnObject> m_occupant;
    Ref<DrawnObject> m_overlapOccupant;  // dropped onto a like one to merge

    bool Occupied() const { return bool(m_occupant); }
    bool OverlapOccupied() const { return bool(m_overlapOccupant); }
    bool EmptyAndAlive() const { return !m_occupant && !Dead(); }
    bool CanBeOccupiedBy(Ref<DrawnObject> object) const;
    bool CanBeOverlapOccupiedBy(Ref<DrawnObject> object) const;
    bool CanBeCustomerOccupiedBy(Ref<DrawnObject> object) const;
    bool OccupantsCanBePushedOutAndOccupiedBy(Ref<DrawnObject> pusher) const;
    /// Reports an error and returns false if the cell is taken.
    bool SetOccupant(Ref<DrawnObject> object);
    bool SetOverlapOccupant(Ref<DrawnObject> object);
    /// Heals the cell if it is dead.
    void ClearOccupant();
    void ClearOverlapOccupant();
    /// The same, but a dead cell stays dead.
    void ReleaseOccupant();

    // ---- Merges ----
    void RecursiveFindMatches(Ptr<MatchObjectDefinition> definition, List<Ref<DrawnObject>>& partners,
                              Ref<DrawnObject> requester);
    void RecursiveFindMatches_NoReservation(Ptr<MatchObjectDefinition> definition,
                                            List<Ref<DrawnObject>>& partners, Ref<DrawnObject> requester,
                                            List<Ref<Cell>>& visited);
    /// Looks among the objects above this cell and, while it keeps finding some, its neighbours.
    void FindAvailableMatchesFor_OffGrid(Ref<DrawnObject> master, List<Ref<DrawnObject>>& partners,
                                         Ref<DrawnObject> requesterToIgnore);
    void ClearOffGridMatchObjects() { m_offGridMatchObjects.Clear(); }
    void AddOffGridMatchObject(Ref<DrawnObject> object) { m_offGridMatchObjects.Add(object); }
    List<Ref<DrawnObject>> GetOffGridObjectsAboveMe() const;

    // ---- Life and death ----
    bool Dead() const;
    Ref<Component_FilledWithDeath> DeathComponent() const { return m_deathComponent; }
    bool HasAnyLivingNeighbors() const;
    bool HasAnyDeadNeighbors() const;
    bool HasAnyEmptyAdjacentLivingCells() const;
    void MakeDead(int deadLevel);
    /// A zomblin's work on the cell. Its progress is never lost.
    void AddDeadeningProgress(float percentTowardDead, int maxPossibleDeadLevel);
    void TryInstantHeal();
    bool TryInfiniteHeal();
    bool TryInfiniteHealNeighbors();
    void CellReturnedToLife();

    // ---- Keyholes, work land, fog ----
    bool IsKeyhole = false;  // of fog that a key opens
    bool IsUnlocked = false;
    FogGroupID KeyedFogGroupId = FogGroupID::NONE;
    Ptr<MatchObjectDefinition> KeyObjectDefinition;
    Ref<Component_KeyObject> KeyObjectSilhoutte;
    FogGroupID WorkKey = FogGroupID::NONE;  // lets an object that stands here open this fog

    bool IsLockedKeyhole() const { return IsKeyhole && !IsUnlocked; }
    void RemovePendingKeyholeEffect();
    void CheckUnlockWorkFog();
    static void CheckWorkArea();
    FogGroupID FogGroup() const;
    bool Fogged() const { return FogGroup() != FogGroupID::NONE; }
    FogGroupID FogGroupInMapData() const;

    SaveData_Cell GetSaveDataObject() const;
    void InitFromLoadedData(const SaveData_Cell& record);

    /// Runs only while the deadening meter is shown.
    void Update() override;
    static void Describe(Fields<Cell>& fields);

private:
    friend class Board;
    bool InitWalls();
    bool InitTufts();
    bool RefusesAsKeyhole(Ref<DrawnObject> object) const;
    void ListAsEmpty();
    void HideDeadeningMeter();
    bool CheckForOffGridMatchPartners(Ref<DrawnObject> master, List<Ref<DrawnObject>>& partners,
                                      Ref<DrawnObject> requesterToIgnore);
    void RecursiveFindMatches_OffGrid(Ref<DrawnObject> master, List<Ref<DrawnObject>>& partners,
                                      Ref<DrawnObject> requesterToIgnore);
    List<Ref<Cell>> Neighbors() const;  // left, right, up, down

    Ref<Board> m_board;
    Ptr<Sprite> m_livingGround;  // kept while the dead one is shown
    Ref<Node> m_wall, m_tufts[4];
    Ref<Node> m_redHighlight;
    Ref<Node> m_pendingPlacementParticles;  // a fitting key lies in the keyhole
    List<Ref<DrawnObject>> m_offGridMatchObjects;
    Ref<Component_FilledWithDeath> m_deathComponent;
    Ref<Component_ProgressMeter> m_deadeningMeter;
    Timer m_deadeningMeterTimeOutTimer;
    float m_deadeningProgressPercent = 0;
};
