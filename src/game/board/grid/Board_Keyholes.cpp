// Tools for keyholes, and for objects on dead land.
#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/Component_KeyObject.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "loot/LootBundle.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
constexpr int k_repairsInAFrame = 31;

/// The locked keyholes of all fog that is still there.
List<Ref<Cell>> LockedKeyholes(const FogMap& fog) {
    List<Ref<Cell>> keyholes;
    for (const auto& area : fog.FogAreas)
        if (Ref<Cell> cell = CloudDungeon::FindKeyholeCellForFogId(area.key); cell && cell->IsLockedKeyhole())
            keyholes.Add(cell);
    return keyholes;
}

bool HoldsOnly(const DrawnObject& orb, const MatchObjectDefinition& kind) {
    const LootBundle* loot = orb.m_customLootBundle.Get();
    return loot && loot->Count() == 1 && loot->HasInstanceLoot() &&
           loot->InstanceLoot.First().m_prefabName == kind.PrefabName;
}
}  // namespace

std::string Board::KeyHolePrefab::GetChainInfo() const {
    std::string text;
    for (const auto& [place, count] : chainInfo)
        text += "等级" + std::to_string(place) + " - 数量" + std::to_string(count) + "\n";
    return text;
}

Map<std::string, Board::KeyHolePrefab> Board::QueryKeyHole() const {
    Map<std::string, Ref<DrawnObject>> shapes, keys;
    Map<std::string, Map<int, int>> chains;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects()) {
        const MatchObjectDefinition& kind = *object->Definition;
        bool isShape = object->State() == MatchStateID::Keyhole;
        if (!isShape && kind.HasChain) ++chains.GetOrAdd(kind.ChainName()).GetOrAdd(kind.ChainPosition);
        auto& found = isShape ? shapes : keys;
        if (!found.Contains(kind.PrefabName)) found.Add(kind.PrefabName, object);
    }
    Map<std::string, KeyHolePrefab> keyholes;
    for (const Ref<Cell>& cell : LockedKeyholes(m_fogMap)) {
        Ptr<MatchObjectDefinition> key = cell->KeyObjectDefinition;
        if (!key || keyholes.Contains(key->PrefabName)) continue;
        std::string chain = key->HasChain ? key->ChainName() : "";
        keyholes.Add(key->PrefabName,
                     {shapes.Get(key->PrefabName), keys.Get(key->PrefabName), chain, chains.Get(chain)});
    }
    return keyholes;
}

void Board::ReCreateKeyHole() {
    for (const Ref<Cell>& cell : LockedKeyholes(m_fogMap)) {
        Ptr<MatchObjectDefinition> key = cell->KeyObjectDefinition;
        if (cell->Occupied() || !key) continue;
        // Otherwise the old shape would stay behind.
        if (cell->KeyObjectSilhoutte)
            cell->KeyObjectSilhoutte->drawnObject->DestroyDrawnObject(DeathReasonID::Replaced);
        CloudDungeon::MakeCellKeyhole(
            GetMetaCell(cell->m_xIndex, cell->m_yIndex, key->WidthInTiles, key->HeightInTiles),
            cell->KeyedFogGroupId, key);
        RemoveDrawn(key, cell->m_occupant);
    }
}

void Board::RemoveDrawn(Ptr<MatchObjectDefinition> definition, Ref<DrawnObject> object) {
    if (const auto* orbs = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::LootOrbs))
        for (const Ref<DrawnObject>& orb : *orbs)
            if (HoldsOnly(*orb, *definition)) {
                orb->TrySetToSetToDying(DeathReasonID::CheatUsed);
                return;
            }
    const auto* list = DrawnObject::Here().DrawnObjectLists.TryGetValue(definition);
    if (!list) return;
    for (int i = list->Count() - 1; i >= 0; --i)
        if (Ref<DrawnObject> each = (*list)[i]; !object || !each->Dead()) {
            each->TrySetToSetToDying(DeathReasonID::CheatUsed);
            return;
        }
    LogError("没有找到对应的keyhole" + definition->PrefabName);
}

Task<> Board::UnlockAllKeyHole() {
    for (Ref<Cell> cell : LockedKeyholes(m_fogMap)) {
        if (cell->Dead()) cell->TryInstantHeal();
        while (cell && cell->Dead()) co_await NextFrame();
        if (!cell) co_return;  // the level has ended
        CloudDungeon::UnlockCloudDungeon(cell->KeyedFogGroupId, false);
        if (cell->KeyObjectDefinition)
            DrawnObject::CreateAtPointAndSwoopToFreeCell(cell->KeyObjectDefinition->PrefabName,
                                                         cell->Center(), CreateReason::Default);
    }
}

Task<bool> Board::FixDeathCell() {
    List<Ref<Cell>> cells;
    for (const Ref<Cell>& cell : DeadCells) cells.Add(cell);
    int repairs = 0;
    for (Ref<Cell> cell : cells) {
        Ref<DrawnObject> object = cell ? cell->m_occupant : nullptr;
        if (!object) continue;
        LootOrb::CreateFromInstance(object);
        object->ReleaseMetaCell();  // from all its cells, or it would be saved once for each
        object->TrySetToSetToDying(DeathReasonID::CheatUsed);
        if (++repairs % k_repairsInAFrame == 0) co_await NextFrame();
    }
    co_await NextFrame();  // only then can `RemoveDrawn` find the new loot orbs
    repairs = 0;
    for (Ref<Cell> cell : cells) {
        if (!cell || cell->IsKeyhole) continue;
        Ptr<TiledTile> tile = m_mapData.Tile(MapTileLayerID::Entities, cell->m_xIndex, cell->m_yIndex);
        if (!tile) continue;
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(tile->PrefabName());
        if (!kind) throw InvalidOperation("the map has an unknown object: " + tile->PrefabName());
        Ref<DrawnObject> object = kind->CreateInMetaCell(
            GetMetaCell(cell->m_xIndex, cell->m_yIndex, kind->WidthInTiles, kind->HeightInTiles));
        RemoveDrawn(kind, object);
        if (++repairs % k_repairsInAFrame == 0) co_await NextFrame();
    }
    co_return true;
}

void Board::RecreateEntitiesUnderTargetGroup(const List<FogGroupID>& groups) {
    for (const Ref<DrawnObject>& object : DrawnObject::GetSaveList()) {
        bool isThere = object->Footprint() && object->State() != MatchStateID::Keyhole &&
                       object->Footprint().UnderTargetFogInMapData(groups);
        if (isThere && LootOrb::CreateFromInstance(object))
            object->DestroyDrawnObject(DeathReasonID::ToBubble);
    }
    for (FogGroupID group : groups) {
        const List<IntCoordinate2D>* places = m_mapData.PlacesOfFog(group);
        for (MapTileLayerID layer : {MapTileLayerID::Death, MapTileLayerID::Entities})
            for (int i = 0; places && i < places->Count(); ++i) {
                auto [x, y] = (*places)[i];
                Ref<Cell> cell = GetCell(x, y);
                if (cell && !cell->IsKeyhole && !cell->Occupied())
                    LoadCellFromMapData(m_mapData.Tile(layer, x, y), x, y, layer);
            }
    }
}
