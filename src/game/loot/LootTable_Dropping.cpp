// Putting loot on the board.
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "loot/LootTable.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
Ptr<MatchObjectDefinition> KindOf(const std::string& prefabName) {
    return prefabName.empty() ? nullptr : MatchObjectDefinition::Find(prefabName);
}
Ref<DrawnObject> CreateIn(const MetaCell& place, const MatchObjectDefinition& kind,
                          Ref<DrawnObject> originator, bool useSwoop) {
    if (!place) return nullptr;
    return useSwoop ? kind.CreateInMetaCell_SwoopFrom(place, false, originator->Position2D())
                    : kind.CreateInMetaCell(place);
}
}  // namespace

Ref<DrawnObject> LootTable::Drop(CreateReason reason) {
    std::string prefabName = DropPrefab();
    return prefabName.empty() ? nullptr : DrawnObject::Create(prefabName, reason);
}

Ref<DrawnObject> LootTable::TryDrop_CheckFreeCells(CreateReason reason) {
    std::string prefabName = DropPrefab();
    Ptr<MatchObjectDefinition> kind = KindOf(prefabName);
    if (kind && Board::Instance()->BoardTooFullFor(kind)) return nullptr;
    if (!kind) ReportFault("生成掉落掉落物品错误:" + prefabName);
    return prefabName.empty() ? nullptr : DrawnObject::Create(prefabName, reason);
}

Ref<DrawnObject> LootTable::TryDropWithinRadius(Ref<DrawnObject> originator, int cellRadius, bool useSwoop) {
    return CreateDropObject(DropPrefab(), originator, cellRadius, useSwoop, false);
}

void LootTable::TryDropWithinRadiusMultiple(Ref<DrawnObject> originator, int cellRadius, bool useSwoop) {
    List<std::string> names = IsNewLoot ? GetAllLoots() : List<std::string>{DropPrefab()};
    for (const std::string& name : names) CreateDropObject(name, originator, cellRadius, useSwoop, true);
}

Ref<DrawnObject> LootTable::TryDropRandom(Ref<DrawnObject> originator, const std::string& prefabName,
                                          bool useSwoop, const Callback<bool(Ref<Cell>)>& filter) {
    Ptr<MatchObjectDefinition> kind = KindOf(prefabName);
    if (!kind || !kind->RequiresCellPlacement || kind->AreaInTiles() != 1) {
        LogError("新生成的物品" + prefabName + "定义有误, 需要满足 占用地块.且x y 不大于1");
        return nullptr;
    }
    Ref<Board> board = Board::Instance();
    if (board->BoardTooFullFor(kind)) return nullptr;
    return CreateIn(board->GetRandomEmptyMetaCellWith1X1(filter), *kind, originator, useSwoop);
}

Ref<DrawnObject> LootTable::CreateDropObject(const std::string& prefabName, Ref<DrawnObject> originator,
                                             int cellRadius, bool useSwoop, bool useOrb) {
    Ptr<MatchObjectDefinition> kind = KindOf(prefabName);
    if (!kind) return nullptr;
    Ref<Board> board = Board::Instance();
    bool isFull = board->BoardTooFullFor(kind);
    if (kind->RequiresCellPlacement && !isFull) {
        MetaCellSearch search{.width = kind->WidthInTiles,
                              .height = kind->HeightInTiles,
                              .anchor = originator->Position2D(),
                              .innerWidth = originator->Definition->WidthInTiles,
                              .innerHeight = originator->Definition->HeightInTiles,
                              .allowOverlapOfCenter = cellRadius < 1,
                              .maximumRadius = cellRadius};
        const MetaCell& around = originator->Footprint();
        return CreateIn(around ? board->GetEmptyMetaCellNear(around, search) : board->GetMetaCellNear(search),
                        *kind, originator, useSwoop);
    }
    if (kind->RequiresCellPlacement && !useOrb) return nullptr;

    Ref<DrawnObject> object = DrawnObject::Create(
        prefabName, kind->RequiresCellPlacement ? CreateReason::LootsDrop : CreateReason::Default);
    if (!object) return nullptr;
    if (kind->RequiresCellPlacement || useSwoop) {
        object->SetRootPosition(originator->DrawnObjectPosition());
        if (kind->RequiresCellPlacement) return Globals::SwoopDropToFreeMetaCell_OrShoveIntoOrb(object, true);
        Globals::SwoopDropToFreeMetaCell(object);
    } else {
        object->SetRootPosition(board->GetEmptyWorldPointNear(
            originator->Position2D(), -1, CellProximitySearchTypeID::PreferCloser, false));
    }
    return object;
}
