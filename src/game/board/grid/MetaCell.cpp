#include "board/grid/MetaCell.h"

#include <bit>
#include <cmath>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "objects/behaviours/TrashCan.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
constexpr float k_separationToleranceToConsiderSameDistanceApart = 0.001f;

/// Whether a test is true for any cell. Goes column by column and stops at the first match.
template <class F>
bool Any(const MetaCell& block, F test) {
    Ref<Board> board = Board::Instance();
    for (int x = block.m_xCellIndexLowerLeft; x <= block.CellIndex_Right(); ++x)
        for (int y = block.m_yCellIndexLowerLeft; y <= block.CellIndex_Top(); ++y)
            if (test(board->GetCell(x, y))) return true;
    return false;
}
template <class F>
bool All(const MetaCell& block, F test) {
    return !Any(block, [&](const Ref<Cell>& cell) { return !test(cell); });
}
}  // namespace

MetaCell::MetaCell(int x, int y, int width, int height, OOBErrorTypeID errors) {
    if (width < 1 || height < 1) {
        ReportFault("尝试创建尺寸小于1的 组合地块! 请求的尺寸: (" + std::to_string(width) + ", " +
                    std::to_string(height) + ")");
        return;
    }
    if (Board::Instance()->WouldMetaCellBeOutOfBounds_OrOverNullCell(x, y, width, height, errors)) return;
    m_widthInCells = width;
    m_heightInCells = height;
    m_xCellIndexLowerLeft = x;
    m_yCellIndexLowerLeft = y;
    Center = Board::MapGridToWorld(float(x) + float(width) / 2, float(y) + float(height) / 2);
}

MetaCell::MetaCell(const Ref<Cell>& cell) : MetaCell(cell->m_xIndex, cell->m_yIndex, 1, 1) {}

Ref<Cell> MetaCell::Anchor() const {
    return Board::Instance()->GetCell(m_xCellIndexLowerLeft, m_yCellIndexLowerLeft);
}
Ref<Cell> MetaCell::OppositeAnchor() const {
    return Board::Instance()->GetCell(CellIndex_Right(), CellIndex_Top());
}
List<Ref<Cell>> MetaCell::Cells() const {
    List<Ref<Cell>> cells;
    Any(*this, [&](const Ref<Cell>& cell) {
        cells.Add(cell);
        return false;
    });
    return cells;
}

// ---- Questions ----

bool MetaCell::Occupied() const {
    return Any(*this, [](const Ref<Cell>& cell) { return cell->Occupied(); });
}
bool MetaCell::OverlapOccupied() const {
    return Any(*this, [](const Ref<Cell>& cell) { return cell->OverlapOccupied(); });
}
bool MetaCell::Dead() const {
    return Any(*this, [](const Ref<Cell>& cell) { return cell->Dead(); });
}

List<Ref<DrawnObject>> MetaCell::GetOccupants() const {
    List<Ref<DrawnObject>> occupants;
    for (const Ref<Cell>& cell : Cells())
        if (cell->m_occupant && !occupants.Contains(cell->m_occupant)) occupants.Add(cell->m_occupant);
    return occupants;
}

bool MetaCell::IsOverlapObject(Ref<DrawnObject> object) const {
    Ref<Cell> anchor = Anchor();
    return object && anchor && anchor->m_overlapOccupant == object;
}

bool MetaCell::VerifySizesMatch(Ref<DrawnObject> object, bool showError) const {
    int width = object->Definition->WidthInTiles, height = object->Definition->HeightInTiles;
    if (width == m_widthInCells && height == m_heightInCells) return true;
    auto size = [](int x, int y) { return "[" + std::to_string(x) + ", " + std::to_string(y) + "]"; };
    if (showError)
        ReportFault("Size mismatch in MetaCell. Object size: " + size(width, height) +
                    " and MetaCell Size: " + size(m_widthInCells, m_heightInCells));
    return false;
}

bool MetaCell::CanBeOccupiedBy(Ref<DrawnObject> object) const {
    return VerifySizesMatch(object, true) &&
           All(*this, [&](const Ref<Cell>& cell) { return cell->CanBeOccupiedBy(object); });
}
bool MetaCell::CanBeOverlapOccupiedBy(Ref<DrawnObject> object) const {
    return VerifySizesMatch(object, true) &&
           All(*this, [&](const Ref<Cell>& cell) { return cell->CanBeOverlapOccupiedBy(object); });
}
bool MetaCell::OccupantsCanBePushedOutAndOccupiedBy(Ref<DrawnObject> pusher) const {
    // Players who drop something on a trash can don't want to push it aside.
    if (List<Ref<DrawnObject>> occupants = GetOccupants();
        occupants.Count() == 1 && Component_TrashCan::MustWait(occupants.First(), pusher))
        return false;
    return VerifySizesMatch(pusher, true) && All(*this, [&](const Ref<Cell>& cell) {
               return cell->OccupantsCanBePushedOutAndOccupiedBy(pusher);
           });
}
bool MetaCell::CanBeCustomerOccupiedBy(Ref<DrawnObject> object) const {
    return Any(*this, [&](const Ref<Cell>& cell) { return cell->CanBeCustomerOccupiedBy(object); });
}
bool MetaCell::IsFullyOccupiedBy(Ref<DrawnObject> object, bool requireSizeParity) const {
    return (!requireSizeParity || VerifySizesMatch(object, true)) &&
           All(*this, [&](const Ref<Cell>& cell) { return cell->m_occupant && cell->m_occupant == object; });
}
bool MetaCell::IsFullyOccupiedBy(Ptr<MatchObjectDefinition> definition, bool matchChain) const {
    return All(*this, [&](const Ref<Cell>& cell) {
        if (!cell->m_occupant) return false;
        Ptr<MatchObjectDefinition> there = cell->m_occupant->Definition;
        return there == definition || (matchChain && there->EnglishChainName == definition->EnglishChainName);
    });
}

bool MetaCell::MeetsRequirements(bool allowOccupied, bool allowDead, bool allowSticky) const {
    if (allowOccupied && allowDead && allowSticky) return true;
    return All(*this, [&](const Ref<Cell>& cell) {
        return (allowOccupied || !cell->Occupied()) && (allowDead || !cell->Dead()) &&
               (allowSticky || !cell->IsSticky) && !cell->IsLockedKeyhole();
    });
}

int MetaCell::GetAverageDeathLevel() const {
    int sum = 0;
    for (const Ref<Cell>& cell : Cells())
        if (cell->Dead()) sum += cell->DeathComponent()->Level();
    return sum == 0 ? 0 : std::max(sum / Area(), 1);
}

bool MetaCell::UnderTargetFogInMapData(const List<FogGroupID>& groups) const {
    return Any(*this, [&](const Ref<Cell>& cell) { return groups.Contains(cell->FogGroupInMapData()); });
}

bool MetaCell::SharesXorYOverlap(const MetaCell& other) const {
    auto overlaps = [](int from, int to, int otherFrom, int otherTo) {
        return from == otherFrom || to == otherTo || (otherFrom < from && from < otherTo) ||
               (otherFrom < to && to < otherTo);
    };
    return overlaps(m_xCellIndexLowerLeft, CellIndex_Right(), other.m_xCellIndexLowerLeft,
                    other.CellIndex_Right()) ||
           overlaps(m_yCellIndexLowerLeft, CellIndex_Top(), other.m_yCellIndexLowerLeft,
                    other.CellIndex_Top());
}

float MetaCell::GetCellSeparationInCellRings(const MetaCell& other) const {
    Vector2 way = Board::MapWorldToGrid(Center) - Board::MapWorldToGrid(other.Center);
    return std::max(std::abs(way.x), std::abs(way.y));
}
bool MetaCell::IsCloserToInCellRingCount(const MetaCell& other, const MetaCell& reference) const {
    return GetCellSeparationInCellRings(reference) + k_separationToleranceToConsiderSameDistanceApart <
           other.GetCellSeparationInCellRings(reference);
}

bool MetaCell::OverlapsLeftwardOn(const MetaCell& other) const {
    if (!other) return true;
    return (m_xCellIndexLowerLeft == other.m_xCellIndexLowerLeft && m_widthInCells == other.m_widthInCells) ||
           CellIndex_Right() < other.CellIndex_Right();
}

int MetaCell::GetHashCode() const {
    constexpr uint32_t k_prime = 16777619, k_basis = 2166136261;
    const uint32_t center = std::bit_cast<uint32_t>(Center.x) ^ std::bit_cast<uint32_t>(Center.y) << 2;
    return int((center ^ k_prime) * (uint32_t(m_widthInCells) ^ k_prime) *
               (uint32_t(m_heightInCells) ^ k_prime) * k_basis);
}
std::string MetaCell::ToString() const {
    std::string place =
        std::to_string(m_xCellIndexLowerLeft) + ", " + std::to_string(m_yCellIndexLowerLeft) + "]";
    if (m_widthInCells == 1 && m_heightInCells == 1) return "-=MetaCell=- Size 1, Cell Index: [" + place;
    return "-=MetaCell=- Size(" + std::to_string(m_widthInCells) + ", " + std::to_string(m_heightInCells) +
           ") Lower Left Cell Index: [" + place;
}

// ---- Changes ----

void MetaCell::SetOccupant(Ref<DrawnObject> object) const {
    if (!VerifySizesMatch(object, true)) return;
    for (const Ref<Cell>& cell : Cells()) cell->SetOccupant(object);
}
void MetaCell::SetOverlapOccupant(Ref<DrawnObject> object) const {
    if (!VerifySizesMatch(object, true)) return;
    for (const Ref<Cell>& cell : Cells()) cell->SetOverlapOccupant(object);
}

void MetaCell::Vacate(Ref<DrawnObject> object) const {
    VerifySizesMatch(object, true);
    for (const Ref<Cell>& cell : Cells()) {
        if (cell->m_occupant == object) {
            cell->ClearOccupant();
        } else if (cell->m_overlapOccupant == object) {
            cell->ClearOverlapOccupant();
        } else {
            auto name = [](const Ref<DrawnObject>& each) { return each ? each->ToString() : std::string(); };
            ReportFault(object->GetNode()->Name() +
                        " is trying to vacate a MetaCell, but it's not there. Instead found a cell inside "
                        "that contains: Occupant: " +
                        name(cell->m_occupant) + " and Overlap Occupant: " + name(cell->m_overlapOccupant));
        }
    }
}

void MetaCell::HighlightRed_AnyObstructingCells(Ref<DrawnObject> object) const {
    for (const Ref<Cell>& cell : Cells())
        if (!cell->CanBeOccupiedBy(object)) cell->HighlightRed();
}
void MetaCell::UnhighlightAnyRedCells() const {
    for (const Ref<Cell>& cell : Cells()) cell->Unhighlight();
}

// ---- Merges ----

namespace {
/// The cells around a block, in the order in which merges check them.
List<Ref<Cell>> NeighborsOf(const MetaCell& block) {
    List<Ref<Cell>> neighbors;
    for (const Ref<Cell>& cell : block.Cells()) {
        if (cell->m_xIndex == block.m_xCellIndexLowerLeft && cell->m_left) neighbors.Add(cell->m_left);
        if (cell->m_xIndex == block.CellIndex_Right() && cell->m_right) neighbors.Add(cell->m_right);
        if (cell->m_yIndex == block.m_yCellIndexLowerLeft && cell->m_down) neighbors.Add(cell->m_down);
        if (cell->m_yIndex == block.CellIndex_Top() && cell->m_up) neighbors.Add(cell->m_up);
    }
    return neighbors;
}
}  // namespace

void MetaCell::FindAvailableMatchesFor_Recursive(Ptr<MatchObjectDefinition> definition,
                                                 List<Ref<DrawnObject>>& partners,
                                                 Ref<DrawnObject> requester) const {
    for (const Ref<Cell>& cell : NeighborsOf(*this))
        cell->RecursiveFindMatches(definition, partners, requester);
}
void MetaCell::FindAvailableMatchesFor_Recursive_NoReservation(Ptr<MatchObjectDefinition> definition,
                                                               List<Ref<DrawnObject>>& partners,
                                                               Ref<DrawnObject> requester,
                                                               List<Ref<Cell>>& visited) const {
    for (const Ref<Cell>& cell : NeighborsOf(*this))
        cell->RecursiveFindMatches_NoReservation(definition, partners, requester, visited);
}
