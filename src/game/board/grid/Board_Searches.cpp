// Finding cells and footprints near a place.
#include <cmath>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/quadtree/QuadTree2D.h"
#include "core/app/Faults.h"
#include "foundation/GlobalHelpers.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/GuiManager.h"

namespace {
/// The border of a rectangle of places, clockwise from its upper left corner, visiting each once.
template <class F>
void WalkRing(int left, int bottom, int right, int top, F visit) {
    for (int x = left; x < right; ++x) visit(x, top);
    for (int y = top; y > bottom; --y) visit(right, y);
    for (int x = right; x > left; --x) visit(x, bottom);
    for (int y = bottom; y < top; ++y) visit(left, y);
}

float SquaredDistance(const Ref<Cell>& cell, Vector2 world) {
    return (cell->Center() - world).SquaredLength();
}

/// Searches rings around a centre until enough is found. `PreferCloser` stops at the nearest ring that has
/// something; the other type gathers from all rings.
template <class T, class Ring, class IsEnough>
List<T> Gather(int radius, CellProximitySearchTypeID type, CellProximitySearchTypeID gathering,
               const char* caller, Ring ring, IsEnough isEnough) {
    List<T> found;
    for (int r = 0; r <= radius; ++r) {
        List<T> more = ring(r);
        if (more.IsEmpty()) continue;
        if (type == CellProximitySearchTypeID::PreferCloser) return more;
        if (type != CellProximitySearchTypeID::RandomFromAll && type != gathering) {
            ReportFault(caller + EnumText(type));
            return found;
        }
        found.AddRange(more);
        if (isEnough(found)) break;
    }
    return found;
}
bool Never(const auto&) {
    return false;
}
}  // namespace

// ---- One cell ----

Ref<Cell> Board::GetCellNear(Vector2 world) const {
    if (Ref<Cell> under = GetCell(world)) return under;
    Ref<Cell> nearest;
    auto consider = [&](const Ref<Cell>& cell) {
        if (cell && (!nearest || SquaredDistance(cell, world) < SquaredDistance(nearest, world)))
            nearest = cell;
    };
    if (m_quadTree2DCellWorld) {
        std::vector<Point> points;
        QuadTree2DVisit(*m_quadTree2DCellWorld).TryFindPoint({world.x, world.y, {}}, 1, points);
        for (const Point& point : points) consider(GetCell(point.UidX(), point.UidY()));
    } else {
        for (int x = 0; x < Width(); ++x)
            for (int y = 0; y < Height(); ++y) consider(GetCell(x, y));
    }
    if (!nearest) ReportFault("Ended with a null cell in GetCellNear(), which should be impossible.");
    return nearest;
}

List<Ref<Cell>> Board::GetCellRing(Ref<Cell> center, int radius) const {
    if (radius < 1) return {center};
    List<Ref<Cell>> ring;
    WalkRing(center->m_xIndex - radius, center->m_yIndex - radius, center->m_xIndex + radius,
             center->m_yIndex + radius, [&](int x, int y) {
                 if (Ref<Cell> cell = GetCell(x, y)) ring.Add(cell);
             });
    return ring;
}

int Board::MaxCellCountToEdgeOfBoardFrom(Ref<Cell> cell) const {
    int x = cell->m_xIndex, y = cell->m_yIndex;
    return std::max({x, Width() - x, y, Height() - y});
}

Ref<Cell> Board::GetFirstCellInLine(int startX, int startY, int xDelta, int yDelta) const {
    const char* fault = nullptr;
    if (xDelta == 0 && yDelta == 0)
        fault = "GetFirstCellInLine() does not want xDelta and yDelta to both be 0. That makes no sense!";
    else if (std::abs(xDelta) + std::abs(yDelta) != 1)
        fault = "GetFirstCellInLine() only allows xDelta or yDelta to be non-zero. Not both.";
    else if (!InBounds(startX, startY))
        fault =
            "The starting cell index given to GetFirstCellInLine() was out of bounds. This should never "
            "happen.";
    if (fault) {
        ReportFault(fault);
        return nullptr;
    }
    for (int x = startX, y = startY; InBounds(x, y); x += xDelta, y += yDelta)
        if (Ref<Cell> cell = GetCell(x, y)) return cell;
    return nullptr;
}

List<Ref<Cell>> Board::GetOutterCellRing() const {
    List<Ref<Cell>> ring;
    int right = Width() - 1, top = Height() - 1;
    auto add = [&](int x, int y, int xDelta, int yDelta) {
        Ref<Cell> cell = GetFirstCellInLine(x, y, xDelta, yDelta);
        if (cell && !ring.Contains(cell)) ring.Add(cell);
    };
    for (int x = 0; x < right; ++x) add(x, top, 0, -1);
    for (int y = top; y > 0; --y) add(right, y, -1, 0);
    for (int x = right; x > 0; --x) add(x, 0, 0, 1);
    for (int y = 0; y < top; ++y) add(0, y, 1, 0);
    return ring;
}

Ref<Cell> Board::GetEmptyCellNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                                  bool allowDeadCells) const {
    Ref<Cell> center = GetCellNear(world);
    if (!center) return nullptr;
    if (searchRadius < 0) searchRadius = MaxCellCountToEdgeOfBoardFrom(center);
    auto ring = [&](int radius) {
        List<Ref<Cell>> cells = GetCellRing(center, radius);
        cells.RemoveAll([&](const Ref<Cell>& cell) {
            return cell->Occupied() || cell->IsLockedKeyhole() || (!allowDeadCells && cell->Dead());
        });
        return cells;
    };
    return GlobalHelpers::RandomElement(Gather<Ref<Cell>>(
        searchRadius, type, CellProximitySearchTypeID::RandomFromAll,
        "In Board::GetEmptyCell(), encountered an unhandled search type: ", ring, Never<List<Ref<Cell>>>));
}

Vector2 Board::GetEmptyWorldPointNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                                      bool allowDeadCells) const {
    Ref<Cell> cell = GetEmptyCellNear(world, searchRadius, type, allowDeadCells);
    if (!cell) return world;
    Bounds bounds = cell->DrawnBounds();
    float x = GlobalHelpers::Random(bounds.min.x, bounds.max.x);
    return {x, GlobalHelpers::Random(bounds.min.y, bounds.max.y)};
}

List<Ref<Cell>> Board::GetCellListNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                                       bool allowDeadCells, int maximumCount) const {
    Ref<Cell> center = GetCellNear(world);
    if (!center) return {};
    if (searchRadius < 0) searchRadius = MaxCellCountToEdgeOfBoardFrom(center);
    auto ring = [&](int radius) {
        List<Ref<Cell>> cells = GetCellRing(center, radius);
        if (!allowDeadCells) cells.RemoveAll([](const Ref<Cell>& cell) { return cell->Dead(); });
        return cells;
    };
    auto found =
        Gather<Ref<Cell>>(searchRadius, type, CellProximitySearchTypeID::RandomFromAll,
                          "In Board::GetCellNear(),遇到了没有处理的搜索类型: ", ring,
                          [&](const List<Ref<Cell>>& cells) { return cells.Count() >= maximumCount; });
    if (type != CellProximitySearchTypeID::PreferCloser && found.Count() > maximumCount)
        found.Resize(maximumCount);
    return found;
}

List<Ref<Cell>> Board::GetEmptyCellListNear(Vector2 world, int searchRadius, CellProximitySearchTypeID type,
                                            bool allowDeadCells, Ptr<MatchObjectDefinition> definition,
                                            List<Ref<DrawnObject>>& objects) const {
    Ref<Cell> center = GetCellNear(world);
    if (!center) return {};
    if (searchRadius < 0) searchRadius = MaxCellCountToEdgeOfBoardFrom(center);
    auto ring = [&](int radius) {
        List<Ref<Cell>> cells = GetCellRing(center, radius);
        cells.RemoveAll([&](const Ref<Cell>& cell) {
            if (!cell->m_occupant) return cell->IsLockedKeyhole() || (!allowDeadCells && cell->Dead());
            if (cell->m_occupant->Definition == definition) objects.Remove(cell->m_occupant);
            return true;
        });
        return objects.IsEmpty() ? List<Ref<Cell>>() : cells;
    };
    auto hasAll = [&](const List<Ref<Cell>>& cells) {
        return type == CellProximitySearchTypeID::Max && cells.Count() >= objects.Count();
    };
    return Gather<Ref<Cell>>(searchRadius, type, CellProximitySearchTypeID::Max, "", ring, hasAll);
}

List<Ref<Cell>> Board::GetDeadCellsClosestTo(Vector2 world, int count, DeadCellSearchID type) {
    auto needsHealing = [](const Ref<Cell>& cell) {
        return cell && cell->Dead() && cell->DeathComponent()->NeedsMoreHealing();
    };
    List<Ref<Cell>> cells;
    if (m_quadTree2DDeadWorld) {
        QuadTree2DVisit visit(*m_quadTree2DDeadWorld);
        visit.SetSearchParmas(5, 10);
        visit.SetPointFilter(
            {this, [&](const Point& point) { return needsHealing(GetCell(point.UidX(), point.UidY())); }});
        std::vector<Point> points;
        visit.TryFindPoint({world.x, world.y, {}}, count, points);
        for (const Point& point : points) cells.Add(GetCell(point.UidX(), point.UidY()));
    } else {
        for (const Ref<Cell>& cell : DeadCells)
            if (type == DeadCellSearchID::Any || needsHealing(cell)) cells.Add(cell);
    }
    cells.Sort([&](const Ref<Cell>& a, const Ref<Cell>& b) {
        return SquaredDistance(a, world) < SquaredDistance(b, world);
    });
    if (cells.Count() > count) cells.Resize(count);
    return cells;
}

// ---- Chance ----

Ref<Cell> Board::GetRandomEmptyCell(const CellFilter& filter) const {
    List<Ref<Cell>> cells;
    for (const Ref<Cell>& cell : EmptyCells)
        if (!cell->IsLockedKeyhole() && (!filter || filter(cell))) cells.Add(cell);
    return GlobalHelpers::RandomElement(cells);
}
MetaCell Board::GetRandomEmptyMetaCellWith1X1(const CellFilter& filter) const {
    Ref<Cell> cell = GetRandomEmptyCell(filter);
    return cell ? MetaCell(cell) : MetaCell();
}

namespace {
Ref<Cell> RandomOf(const CellList& cells) {
    return cells.IsEmpty() ? nullptr : cells[GlobalHelpers::RandomInt(0, cells.Count() - 1)];
}
}  // namespace

Ref<Cell> Board::GetRandomLivingCell(bool preferEmpty) const {
    return RandomOf(preferEmpty && !EmptyLivingCells.IsEmpty() ? EmptyLivingCells : LivingCells);
}
Ref<Cell> Board::GetRandomEmptyLivingCell() const {
    return RandomOf(EmptyLivingCells);
}
Vector2 Board::GetRandomPointOnInternalGridJoint() const {
    int x = GlobalHelpers::RandomInt(1, std::max(Width() - 1, 1));
    return MapGridToWorld(float(x), float(GlobalHelpers::RandomInt(1, std::max(Height() - 1, 1))));
}

// ---- Footprints ----

bool Board::WouldMetaCellBeOutOfBounds_OrOverNullCell(int x, int y, int width, int height,
                                                      OOBErrorTypeID errors) const {
    auto place = [](int left, int bottom) {
        return "[" + std::to_string(left) + ", " + std::to_string(bottom) + "]";
    };
    if (!InBounds(x, y)) {
        if (errors == OOBErrorTypeID::ShowIfLowerLeftAnchorIsOOB || errors == OOBErrorTypeID::ShowIfAnyOOB)
            ReportFault("组合地块超过了地图边界: " + place(x, y) + "   :(");
        return true;
    }
    if (!InBounds(x + width - 1, y + height - 1)) {
        if (errors == OOBErrorTypeID::ShowIfAnyOOB)
            ReportFault("组合地块的扩展将要超过地图的边界.左下角的坐标: " + place(x, y) + " 大小 " +
                        std::to_string(width) + " x " + std::to_string(height));
        return true;
    }
    for (int column = x; column < x + width; ++column)
        for (int row = y; row < y + height; ++row) {
            if (!OverNullCell(column, row)) continue;
            if (errors == OOBErrorTypeID::ShowIfAnyOOB || errors == OOBErrorTypeID::ShowIfOverNullCell)
                ReportFault("组合地块包含空地块: " + place(column, Height() - 1 - row) + "   :(" +
                            (m_ownerLevel ? m_ownerLevel->ID : "") + ")");
            return true;
        }
    return false;
}

namespace {
/// The first index of a block centred on a place: odd sizes centre on the cell there, even
/// ones on the nearest line.
int GetLowerLeftMetaCellCornerIndex(float center, int size) {
    if (size % 2 == 1) return ToInt(center - float(size / 2));
    float start = center - float((size - 2) / 2);
    return GlobalHelpers::GetRemainder(start) > 0.5f ? ToInt(start) : ToInt(start) - 1;
}
}  // namespace

MetaCell Board::GetMetaCell_CenteredOn(Vector2 world, int width, int height, bool reportHole,
                                       bool throwOverHole) const {
    Vector2 grid = MapWorldToGrid(world);
    int x = std::max(std::min(GetLowerLeftMetaCellCornerIndex(grid.x, width), Width() - width), 0);
    int y = std::max(std::min(GetLowerLeftMetaCellCornerIndex(grid.y, height), Height() - height), 0);
    if (MetaCell there = GetMetaCell(x, y, width, height)) return there;
    if (reportHole)
        ReportFault("尝试获取中心点在(" + std::to_string(x) + ", " + std::to_string(y) +
                    ") 的地块信息,但是地块为空,或部分为空");
    if (throwOverHole) throw NoneMetaCellException(x, y);
    return GetMetaCellNear({.width = width,
                            .height = height,
                            .anchor = MapGridToWorld(float(x) + 0.5f, float(y) + 0.5f),
                            .allowDead = true,
                            .allowOccupied = true});
}
MetaCell Board::GetMetaCell_CenteredOn(Vector2 world, Ref<DrawnObject> object, bool reportHole) const {
    return GetMetaCell_CenteredOn(world, object->Definition->WidthInTiles, object->Definition->HeightInTiles,
                                  reportHole);
}
MetaCell Board::GetClosestMetaCellToScreenCenter() const {
    return GetMetaCell_CenteredOn(GuiManager::GetScreenCenterInWorldSpace(), 1, 1);
}

List<MetaCell> Board::GetMetaCellRing(const MetaCellSearch& search, Ref<Cell> anchor, int radius) const {
    List<MetaCell> ring;
    auto add = [&](int x, int y) {
        MetaCell footprint = GetMetaCell(x, y, search.width, search.height);
        if (footprint &&
            footprint.MeetsRequirements(search.allowOccupied, search.allowDead, search.allowSticky))
            ring.Add(footprint);
    };
    int x = anchor->m_xIndex, y = anchor->m_yIndex;
    if (radius < 1) {
        add(x, y);
        return ring;
    }
    // Without overlap, a footprint at radius 1 touches the one in the middle from outside.
    int left = search.allowOverlapOfCenter ? x : x + 1 - search.width;
    int bottom = search.allowOverlapOfCenter ? y : y + 1 - search.height;
    WalkRing(left - radius, bottom - radius, x + search.innerWidth - 1 + radius,
             y + search.innerHeight - 1 + radius, add);
    return ring;
}

List<MetaCell> Board::GetMetaCellsNear(const MetaCellSearch& search) const {
    Ref<Cell> anchor = GetCellNear(search.anchor);
    if (!anchor) return {};
    int radius = search.maximumRadius < 0 ? MaxCellCountToEdgeOfBoardFrom(anchor) : search.maximumRadius;
    auto ring = [&](int r) {
        List<MetaCell> footprints = GetMetaCellRing(search, anchor, r);
        if (search.skipOverlaid)
            footprints.RemoveAll([](const MetaCell& footprint) { return footprint.OverlapOccupied(); });
        return footprints;
    };
    auto found =
        Gather<MetaCell>(radius, search.type, CellProximitySearchTypeID::RandomFromAll,
                         "In Board::GetEmptyMetaCellNear(), encountered an unhandled search type: ", ring,
                         Never<List<MetaCell>>);
    if (search.adjacency == CellAdjacencySearchTypeID::AllowAll) return found;
    List<MetaCell> adjacent = found;
    if (MetaCell center =
            GetMetaCell(anchor->m_xIndex, anchor->m_yIndex, search.innerWidth, search.innerHeight))
        adjacent.RemoveAll([&](const MetaCell& footprint) { return !footprint.SharesXorYOverlap(center); });
    return adjacent.IsEmpty() ? found : adjacent;
}

MetaCell Board::GetMetaCellNear(const MetaCellSearch& search) const {
    MetaCellSearch valid = search;
    auto raise = [](int& size, const char* name) {
        if (size >= 1) return;
        ReportFault(std::string(name) +
                    " passed in as less than 1. 1 is minimum allowed. If you want to search from the "
                    "middle, just set radius to 0.");
        size = 1;
    };
    raise(valid.innerWidth, "innerCellWidth");
    raise(valid.innerHeight, "innerCellHeight");
    return GlobalHelpers::RandomElement(GetMetaCellsNear(valid));
}

MetaCell Board::GetEmptyMetaCellNear(const MetaCell& around, MetaCellSearch search) const {
    search.innerWidth = around.m_widthInCells;
    search.innerHeight = around.m_heightInCells;
    if (Ref<Cell> anchor = around.Anchor()) search.anchor = anchor->Center();
    search.allowOccupied = search.skipOverlaid = false;
    return GetMetaCellNear(search);
}

// ---- Room ----

bool Board::BoardTooFullFor(Ptr<MatchObjectDefinition> definition) const {
    if (!definition->RequiresCellPlacement) return false;
    int width = definition->WidthInTiles, height = definition->HeightInTiles;
    // The empty living cells never include locked keyholes.
    if (width == 1 && height == 1) return EmptyLivingCells.Count() < 3;
    if (EmptyLivingCells.Count() < width * height + 2) return true;
    for (const Ref<Cell>& cell : EmptyLivingCells) {
        MetaCell footprint = GetMetaCell(cell->m_xIndex, cell->m_yIndex, width, height);
        if (footprint && footprint.MeetsRequirements(false, false, true)) return false;
    }
    return true;
}
bool Board::BoardTooFullFor(const std::string& prefabName) const {
    Ptr<MatchObjectDefinition> definition = MatchObjectDefinition::S().Definitions[prefabName];
    return definition && BoardTooFullFor(definition);
}
