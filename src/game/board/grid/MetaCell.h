#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"

class Board;
class Cell;
class DrawnObject;
class MatchObjectDefinition;
enum class FogGroupID : int;

/// Which errors in a footprint's position are reported.
ENUM(OOBErrorTypeID, SuppressErrors, ShowIfLowerLeftAnchorIsOOB, ShowIfAnyOOB, ShowIfOverNullCell)

/// A footprint: the block of cells that an object covers, identified by its lower left one. A cheap value;
/// none if it doesn't fit on the board.
class MetaCell {
public:
    MetaCell() = default;
    /// None if the block leaves the board or covers a hole.
    MetaCell(int x, int y, int width, int height, OOBErrorTypeID errors = OOBErrorTypeID::ShowIfAnyOOB);
    explicit MetaCell(const Ref<Cell>& cell);

    bool HasCell() const { return m_widthInCells > 0; }
    explicit operator bool() const { return HasCell(); }

    int m_widthInCells = -1, m_heightInCells = -1;
    int m_xCellIndexLowerLeft = -1, m_yCellIndexLowerLeft = -1;
    Vector2 Center;

    float X() const { return Center.x; }
    float Y() const { return Center.y; }
    int Area() const { return m_widthInCells * m_heightInCells; }
    int CellIndex_Right() const { return m_xCellIndexLowerLeft + m_widthInCells - 1; }
    int CellIndex_Top() const { return m_yCellIndexLowerLeft + m_heightInCells - 1; }
    Ref<Cell> Anchor() const;          // lower left
    Ref<Cell> OppositeAnchor() const;  // upper right
    /// Column by column, each from the bottom up.
    List<Ref<Cell>> Cells() const;

    bool Occupied() const;
    bool OverlapOccupied() const;
    bool Dead() const;
    bool Alive() const { return !Dead(); }
    /// Each main occupant once.
    List<Ref<DrawnObject>> GetOccupants() const;
    bool IsOverlapObject(Ref<DrawnObject> object) const;
    bool VerifySizesMatch(Ref<DrawnObject> object, bool showError) const;
    bool CanBeOccupiedBy(Ref<DrawnObject> object) const;
    bool CanBeOverlapOccupiedBy(Ref<DrawnObject> object) const;
    bool OccupantsCanBePushedOutAndOccupiedBy(Ref<DrawnObject> pusher) const;
    /// Whether there is a trash can here that accepts the object.
    bool CanBeCustomerOccupiedBy(Ref<DrawnObject> object) const;
    bool IsFullyOccupiedBy(Ref<DrawnObject> object, bool requireSizeParity) const;
    bool IsFullyOccupiedBy(Ptr<MatchObjectDefinition> definition, bool matchChain) const;
    /// Locked keyholes are refused too, unless all three are allowed.
    bool MeetsRequirements(bool allowOccupied, bool allowDead, bool allowSticky) const;
    /// The average over all its cells, at least 1 if any is dead.
    int GetAverageDeathLevel() const;
    bool UnderTargetFogInMapData(const List<FogGroupID>& groups) const;

    /// Whether the two share a row or column, roughly: a block that is wider on both sides doesn't count.
    bool SharesXorYOverlap(const MetaCell& other) const;
    float GetCellSeparationInCellRings(const MetaCell& other) const;
    bool IsCloserToInCellRingCount(const MetaCell& other, const MetaCell& reference) const;
    /// Whether an object here is pushed to the left by one on the other footprint.
    bool OverlapsLeftwardOn(const MetaCell& other) const;

    void SetOccupant(Ref<DrawnObject> object) const;
    void SetOverlapOccupant(Ref<DrawnObject> object) const;
    void Vacate(Ref<DrawnObject> object) const;
    void HighlightRed_AnyObstructingCells(Ref<DrawnObject> object) const;
    void UnhighlightAnyRedCells() const;

    /// Follows like objects from neighbour to neighbour and claims each for the requester's merge.
    void FindAvailableMatchesFor_Recursive(Ptr<MatchObjectDefinition> definition,
                                           List<Ref<DrawnObject>>& partners,
                                           Ref<DrawnObject> requester) const;
    /// The same without claims: objects may be listed more than once, even the requester.
    void FindAvailableMatchesFor_Recursive_NoReservation(Ptr<MatchObjectDefinition> definition,
                                                         List<Ref<DrawnObject>>& partners,
                                                         Ref<DrawnObject> requester,
                                                         List<Ref<Cell>>& visited) const;

    friend bool operator==(const MetaCell& a, const MetaCell& b) {
        return a.m_widthInCells == b.m_widthInCells && a.m_heightInCells == b.m_heightInCells &&
               a.m_xCellIndexLowerLeft == b.m_xCellIndexLowerLeft &&
               a.m_yCellIndexLowerLeft == b.m_yCellIndexLowerLeft;
    }
    /// Consistent with ==.
    int GetHashCode() const;
    std::string ToString() const;
};
