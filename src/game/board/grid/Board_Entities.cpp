// The objects that a level starts with.
#include <fmt/format.h>

#include "board/fog/CloudDungeon.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "level/Level.h"
#include "loot/LootOrb.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"

namespace {
/// A large thing may lie under two kinds of fog, and the player may have used the cells that cleared first.
void BringInBubble(const MatchObjectDefinition& kind, Vector2 place) {
    Ref<DrawnObject> orb = LootOrb::Create(kind.PrefabName, CreateReason::Default);
    if (!orb) return;
    orb->SetRootPosition(place);
    Globals::SwoopDropToFreeMetaCell(orb);
}
}  // namespace

void Board::LoadCellFromMapData_Entities(Ptr<TiledTile> tile, int x, int y) {
    const std::string& name = tile->PrefabName();
    const std::string& level = m_ownerLevel->ID;
    if (name.empty())
        return ReportFault(
            fmt::format("Level {} has entity with null prefab. Tile GID: {}", level, tile->ID));
    try {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
        if (!kind) throw InvalidOperation("找不到物品" + name + "的定义,检查Excel表");
        if (m_ownerLevel->Data.EverCompleted() && !kind->WinProxyName.empty())
            kind = MatchObjectDefinition::Find(kind->WinProxyName);
        double begun = Time::Reading();
        MetaCell footprint(x, y, kind->WidthInTiles, kind->HeightInTiles);
        Ptr<TiledTile> key = m_mapData.Tile(MapTileLayerID::Keys, x, y);
        if (key && CloudDungeon::IsCloudDungeonFogId(key->FogGroup))
            return CloudDungeon::MakeCellKeyhole(footprint, key->FogGroup, kind);
        if (footprint.Occupied() && !footprint.Anchor()->Occupied())
            return BringInBubble(*kind, footprint.Center);
        Ref<DrawnObject> object = kind->CreateInMetaCell(footprint, true, true);
        DebugPrint(&DEBUG::PrintObjectCreationTimes, "{0} to create [{1}]", (Time::Reading() - begun) * 1000,
                   kind->EnglishName);
        if (!object) return;
        object->MakeImmuneToDeathOnCreation = false;
        if (Ptr<TiledTile> land = m_mapData.Tile(MapTileLayerID::WorkLand, x, y)) {
            Component_VezWorkerBar::AddTo(object, WorkDefinition::Find(land->WorkID));
            Ptr<TiledTile> fog = m_mapData.Tile(MapTileLayerID::Fog, x, y);
            if (fog && object->WorkBar) object->WorkBar->SetArea(fog->FogGroup);
        }
        if (key && CloudDungeon::IsWorkFogID(key->FogGroup)) {
            footprint.Anchor()->WorkKey = key->FogGroup;
            AddWorkFogArea(key->FogGroup);
        }
    } catch (const std::exception& error) {
        ReportFault(error, fmt::format("Error loading cell Entity (tile GID: {}) from XML in level: {}",
                                       tile->ID, level));
    }
}

namespace {
constexpr const char* k_isNotMade = "初始化存档信息失败. 加载存档OK, 但是 创建物品失败: ";

/// Things that no longer fit on the board go into a loot orb, or else into the next save.
void Keep(const SaveData_DrawnObject& record) {
    try {
        if (LootOrb::CreateFromRecord(record)) return;
    } catch (const std::exception& error) {
        ReportFault(error, record.m_prefabName);
    }
    DrawnObject::Here().UnplacedRecords.push_back(record);
}
}  // namespace

void Board::LoadFromSave_EntitiesLayer() {
    if (!LoadedFromSave()) return;
    DebugPrint(&DEBUG::PrintSaveLoadMessages, "Entities Data Loaded from: {0}",
               ZoSaveLoad::GetLevelFileName(m_ownerLevel->ID));
    const auto& records = SaveData_Level::S().CurrentLoadedData->m_drawnObjectsData;
    for (SaveData_DrawnObject record : records) {
        try {
            LoadFromSave_EntitiesLayer_SingleEntity(record);
        } catch (const NoneMetaCellException& hole) {
            LogError(fmt::format("找不到物体需要的cell 生成气泡 [{0}][{1}]", hole.x, hole.y));
            Keep(record);
        } catch (const std::exception& error) {
            ReportFault(error, k_isNotMade + record.m_prefabName);
            Keep(record);
        }
    }
}

namespace {
/// A dragon that was inside its home stays off the board. The home knows its guid.
void StayInside(SaveData_DrawnObject record, MonsterStateID state, uint64_t homeGuid) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(record.m_prefabName);
    auto* breed = dynamic_cast<MonsterDefinition*>(kind.Get());
    if (state == MonsterStateID::Relax && record.m_monsterData->m_workCapacityLeft == 0 && breed)
        record.m_monsterData->m_workCapacityLeft = breed->WorkCapacity;
    MonsterInfo info{.Guid = record.m_guid,
                     .HouseID = homeGuid,
                     .Name = record.m_monsterData->m_name,
                     .Definition = kind,
                     .Record = std::make_shared<const SaveData_DrawnObject>(std::move(record)),
                     .StateID = state};
    DrawnObject::AddDragonPower(kind->DragonPower);
    Monster::S().InActiveMonsters.Set(info.Guid, info);
}

/// In the order in which they lay there, not by age.
void ReturnToHomes(const Map<uint64_t, uint64_t>& homes, MonsterStateID state) {
    for (const auto& [guid, homeGuid] : homes) {
        Ref<DrawnObject> home = DrawnObject::TryGetFromGuidMap(homeGuid);
        if (home && home->m_homeComponent && Monster::S().InActiveMonsters.Contains(guid))
            home->m_homeComponent->EnterHome(guid, state, true);
    }
}

bool IsAtWork(const SaveData_DrawnObject& record) {
    if (!record.m_monsterData || record.m_monsterData->MonsterStatus != MonsterStateID::Farming) return false;
    Ref<DrawnObject> land = DrawnObject::Here().GuidMap[record.m_monsterData->TargetUdid];
    return land && land->WorkBar && land->WorkBar->HasWorker(record.m_guid);
}
}  // namespace

void Board::LoadOwnedDragon(const SaveData_DrawnObject& record) {
    if (!MatchObjectDefinition::Find(record.m_prefabName)) return;
    const Monster::Statics& dragons = Monster::S();
    try {
        if (const uint64_t* home = dragons.LoadingSleeperToHomeGuidMap.Find(record.m_guid)) {
            StayInside(record, MonsterStateID::Sleep, *home);
        } else if (const uint64_t* home = dragons.LoadingRelaxerToHomeGuidMap.Find(record.m_guid)) {
            StayInside(record, MonsterStateID::Relax, *home);
        } else if (IsAtWork(record)) {
            StayInside(record, MonsterStateID::Farming, 0);
        } else if (Ref<DrawnObject> dragon = DrawnObject::LoadFromSave_Entity(record)) {
            dragon->MoveOffGridObjInBoundsIfNeeded();
            ++MonsterCntInLoading;
        }
    } catch (const std::exception& error) {
        ReportFault(error, k_isNotMade + record.m_prefabName);
        OwnedMonsterManager::UpdateMonsterData(record);  // the failed attempt has removed it
    }
}

/// The player's dragons are saved separately from the levels that they are in.
void Board::LoadOwnedDragons() {
    MonsterCntInLoading = 0;
    for (const SaveData_DrawnObject& record :
         OwnedMonsterManager::GetMonstersWithCurrentLevel(m_ownerLevel->ID))
        LoadOwnedDragon(record);
    ReturnToHomes(Monster::S().LoadingSleeperToHomeGuidMap, MonsterStateID::Sleep);
    ReturnToHomes(Monster::S().LoadingRelaxerToHomeGuidMap, MonsterStateID::Relax);
    Monster::S().LoadingSleeperToHomeGuidMap.Clear();
    Monster::S().LoadingRelaxerToHomeGuidMap.Clear();
}

/// Key shapes are saved like the objects that they depict.
bool Board::IsShapeOfKey(const MetaCell& footprint, const MatchObjectDefinition& kind) const {
    Ref<Cell> cell = footprint.Anchor();
    Ptr<TiledTile> key = m_mapData.Tile(MapTileLayerID::Keys, cell->m_xIndex, cell->m_yIndex);
    return key && CloudDungeon::IsCloudDungeonFogId(key->FogGroup) && cell->IsLockedKeyhole() &&
           !cell->KeyObjectSilhoutte && cell->KeyObjectDefinition &&
           cell->KeyObjectDefinition->PrefabName == kind.PrefabName;
}

void Board::LoadFromSave_EntitiesLayer_SingleEntity(SaveData_DrawnObject& record) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(record.m_prefabName);
    if (kind) record.m_position = Globals::WideLevelBoundsCheck(kind, record.m_position);
    int width = kind ? kind->WidthInTiles : record.m_widthInTiles;
    int height = kind ? kind->HeightInTiles : record.m_heightInTiles;
    if (width > 0 && height > 0 && record.m_requiresCellPlacement) {
        MetaCell footprint =
            GetMetaCell_CenteredOn(record.m_position, width, height, false, true);  // otherwise this throws
        if (kind && IsShapeOfKey(footprint, *kind))
            return CloudDungeon::MakeCellKeyhole(footprint, footprint.Anchor()->KeyedFogGroupId, kind);
    }
    if (!DrawnObject::LoadFromSave_Entity(record) && !record.m_prefabName.empty())
        throw InvalidOperation("the object can't be placed on the board");
}

void Board::GatherEggDataFromMapEntitiesLayer() {
    for (int x = 0; x < Width(); ++x)
        for (int y = 0; y < Height(); ++y) {
            Ptr<TiledTile> tile = m_mapData.Tile(MapTileLayerID::Entities, x, y);
            if (!tile) continue;
            const std::string& name = tile->PrefabName();
            Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::S().Definitions[name];
            if (tile->IsStartingCameraLocation && name.empty())
                ReportFault("在entity层发现了 摄像机的位置,应该设置在 death 层");
            else if (name.empty())
                ReportFault(fmt::format(
                    "在 GatherEggDataFromMapEntitiesLayer() 发现 没有设置 prefab的entity砖块: {}坐标[{},{}]",
                    tile->ID, x, Height() - 1 - y));
            else if (!kind)
                ReportFault("没有找到该预制体对应的excel配置信息MatchObjectDefinition:" + name);
            else if (kind->IsEgg && kind->Categories.IsEmpty())
                ReportFault("发现了标记为 蛋 的预制体,但是没有设置该物体的类别 Categories:" + name);
            else if (kind->IsEgg && kind->Categories.Contains(CategoryID::Eggs) &&
                     !LevelEggPrefabNames.Contains(name))
                LevelEggPrefabNames.Add(name);
        }
}

List<IntCoordinate2D> Board::Fog_PreLoadCellEntity_GetDependentCellCoords(int x, int y) const {
    Ptr<TiledTile> tile = m_mapData.Tile(MapTileLayerID::Entities, x, y);
    Ptr<MatchObjectDefinition> kind =
        tile ? MatchObjectDefinition::S().Definitions[tile->PrefabName()] : nullptr;
    if (!kind || !kind->RequiresCellPlacement) return {};
    if (!InBounds(x + kind->WidthInTiles - 1, y + kind->HeightInTiles - 1)) {
        ReportFault(fmt::format(
            "It appears that a multitile object is extending beyond the board. Obj: {}, at ({}, {})",
            kind->PrefabName, x, y));
        return {};
    }
    List<IntCoordinate2D> places;
    for (int column = x; column < x + kind->WidthInTiles; ++column)
        for (int row = y; row < y + kind->HeightInTiles; ++row)
            if (column != x || row != y) places.Add({column, row});
    return places;
}
