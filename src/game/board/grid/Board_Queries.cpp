// Questions about the whole board, and its save.
#include <cstdlib>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/DeadLevel.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "engine/core/Log.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/LevelRecords.h"

namespace {
/// The footprints of objects, each found at its lower left cell.
template <class F>
List<MetaCell> FindFootprints(const Board& board, bool allowDeadCells, F isWanted) {
    List<MetaCell> found;
    auto add = [&](const CellList& cells) {
        for (const Ref<Cell>& cell : cells) {
            const Ref<DrawnObject>& object = cell->m_occupant;
            if (object && object->Footprint() && object->Footprint().Anchor() == cell &&
                isWanted(*object->Definition))
                found.Add(object->Footprint());
        }
    };
    add(board.LivingCells);
    if (allowDeadCells) add(board.DeadCells);
    return found;
}
}  // namespace

List<MetaCell> Board::GetMetaCellsWithOccupantOfType(Ptr<MatchObjectDefinition> definition,
                                                     bool allowDeadCells) const {
    return FindFootprints(*this, allowDeadCells,
                          [&](const MatchObjectDefinition& each) { return &each == definition.Get(); });
}

List<MetaCell> Board::GetMetaCellsWithOccupantOfSameChainAs(const std::string& chainName,
                                                            int chainPositionToBiasToward,
                                                            bool allowDeadCells) const {
    List<MetaCell> found = FindFootprints(*this, allowDeadCells, [&](const MatchObjectDefinition& each) {
        return each.HasChain && each.EnglishChainName == chainName;
    });
    if (chainPositionToBiasToward < 0 || found.IsEmpty()) return found;
    auto distance = [&](const MetaCell& footprint) {
        return std::abs(footprint.Anchor()->m_occupant->Definition->ChainPosition -
                        chainPositionToBiasToward);
    };
    int nearest = distance(found[0]);
    for (const MetaCell& footprint : found) nearest = std::min(nearest, distance(footprint));
    found.RemoveAll([&](const MetaCell& footprint) { return distance(footprint) != nearest; });
    return found;
}

void Board::UpdateOffGridMatchLocations(const List<Ref<DrawnObject>>& objects) const {
    Map<Ref<Cell>, bool> met;
    for (const Ref<DrawnObject>& object : objects) {
        Ref<Cell> cell = GetCell(object->Position2D());
        if (!cell) continue;
        if (!met.Contains(cell)) cell->ClearOffGridMatchObjects();
        met.Set(cell, true);
        cell->AddOffGridMatchObject(object);
    }
}

Bounds Board::GetLand(bool withFog) const {
    Vector2 first = AllCells.First()->Center();
    Bounds land{first, first};
    for (int x = 0; x < Width(); ++x)
        for (int y = 0; y < Height(); ++y)
            if (GetCell(x, y) || (withFog && m_fogMap.FoggedAt(x, y)))
                land.Include(MapGridToWorld(float(x) + 0.5f, float(y) + 0.5f));
    return land;
}

Board::LandHealth Board::SetLandHealthStats() const {
    LandHealth land;
    for (int x = 0; x < Width(); ++x)
        for (int y = 0; y < Height(); ++y) {
            if (m_fogMap.FoggedAt(x, y)) {
                ++land.fogged;
                if (m_mapData.Tile(MapTileLayerID::Ground, x, y)) ++land.unhealed;
            } else if (Ref<Cell> cell = GetCell(x, y)) {
                ++(cell->Dead() ? land.unhealed : land.healed);
            }
        }
    return land;
}

bool Board::IsAllLandHealed_ExcludingFoggedPremium() const {
    if (!DeadCells.IsEmpty()) return false;
    for (const auto& [group, area] : m_fogMap.FogAreas)
        if (area->PremiumID() == 0) return false;
    return true;
}

SaveData_Board Board::GetSaveDataObject() const {
    SaveData_Board record;
    record.m_cellsData.reserve(size_t(AllCells.Count()));
    for (int x = 0; x < Width(); ++x)
        for (int y = 0; y < Height(); ++y)
            if (Ref<Cell> cell = GetCell(x, y)) record.m_cellsData.push_back(cell->GetSaveDataObject());
    record.m_fogMapData = m_fogMap.GetSaveDataObject();
    return record;
}

void Board::LogTotalDeadTilePoints() const {
    int total = 0;
    for (const Ref<Cell>& cell : DeadCells)
        if (const DeadLevel* death = DeadLevel::Find(cell->DeathComponent()->Level())) total += death->HP;
    LogInfo("Death Count: " + std::to_string(total));
}
