#include "board/fog/FogMap.h"

#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/LevelRecords.h"

namespace {
constexpr const char* k_firstAddedPart = "Level_Home - Add SnailA";  // open to all players
constexpr const char* k_hidden = "Fog_Cloud_Dungeon_Hidden";

const char* PrefabOfGoal(GameActionTypeID type) {
    if (PremiumLandID(type) > 0) return "Fog_Gold";
    if (type == GameActionTypeID::CloudDungeon) return "Fog_Cloud_Dungeon";
    return type == GameActionTypeID::WorkFog ? k_hidden : "Fog_Purple";
}
}  // namespace

FogMap::FogMap(const Board& board, const SaveData_FogMap* saved)
    : m_fogMap(board.m_mapData.Width(), board.m_mapData.Height()) {
    const MapData& map = board.m_mapData;
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height(); ++y) {
            Ptr<TiledTile> tile = map.Tile(MapTileLayerID::Fog, x, y);
            FogGroupID ofMap = tile ? tile->FogGroup : FogGroupID::NONE;
            if (!saved)
                m_fogMap.Set(x, y, ofMap);
            else if (ofMap != FogGroupID::NONE)
                m_fogMap.Set(x, y, saved->m_fogGroupIDMap.Get(x, y));
            m_totalFog += !saved || m_fogMap.Get(x, y) != FogGroupID::NONE;
        }
    if (!saved) return;
    m_unlockedFogArea = List<std::string>(saved->m_unlockedFogArea);
    m_unlockedFogAreaGroup = List<std::string>(saved->m_unlockedFogAreaGroups);
    Reconcile(board);
}

/// Places missing from the save get the map's fog. Over water only if the group still exists: cleared water
/// has no cell, so it is never in a save.
void FogMap::Reconcile(const Board& board) {
    const MapData& map = board.m_mapData;
    auto update = [&](bool withGround, auto isWanted) {
        for (int x = 0; x < map.Width(); ++x)
            for (int y = 0; y < map.Height(); ++y) {
                if (board.CellsThatHadSaveDataWithLastLoad.Get(x, y) ||
                    bool(map.Tile(MapTileLayerID::Ground, x, y)) != withGround)
                    continue;
                Ptr<TiledTile> tile = map.Tile(MapTileLayerID::Fog, x, y);
                FogGroupID group = tile ? tile->FogGroup : FogGroupID::NONE;
                if (group == m_fogMap.Get(x, y) || !isWanted(group)) continue;
                m_totalFog += group != FogGroupID::NONE;
                m_fogMap.Set(x, y, group);
            }
    };
    update(true, [](FogGroupID) { return true; });
    Map<FogGroupID, bool> present;
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height(); ++y) present.Set(m_fogMap.Get(x, y), true);
    update(false, [&](FogGroupID group) { return group != FogGroupID::NONE && present.Contains(group); });
}

// ---- While a level loads ----

void FogMap::FinishInitialization(Ref<Board> board) {
    m_board = board;
    CreateFog();
    for (const auto& [group, area] : FogAreas) {
        area->LockInFinalPosition();
        area->FindNeighborFogAreas();
    }
    GameActionHandler::S().OnFogAction.Add(
        {board, [board](GameFogActionTypeID action, FogGroupID, const std::string& mapName) {
             if (action == GameFogActionTypeID::Appear) board->m_fogMap.ShowAddedPart(mapName);
         }});
}

void FogMap::CreateFog() {
    int moving = 0;
    for (int x = 0; x < m_fogMap.Width(); ++x)
        for (int y = 0; y < m_fogMap.Height(); ++y) {
            FogGroupID group = m_fogMap.Get(x, y);
            if (group == FogGroupID::NONE) continue;
            bool moves =
                moving < k_maxFogToAnimate && Globals::Chance(float(k_maxFogToAnimate) / float(m_totalFog));
            moving += moves;
            if (Ptr<TiledTile> key = m_board->m_mapData.Tile(MapTileLayerID::Keys, x, y))
                m_board->AddWorkFogArea(key->FogGroup);
            Ref<DrawnObject> cloud =
                DrawnObject::Create(GetFogPrefabName(group, m_board->m_ownerLevel->Data), CreateReason::Fog);
            if (!cloud) continue;
            cloud->Definition->IsFog = true;
            cloud->SetRootPosition(Board::MapGridToWorld(float(x) + 0.5f, float(y) + 0.5f));
            if (auto motion = moves ? cloud->GetComponentInChildren<IdleAnimTween>(true) : nullptr)
                motion->SetEnabled(true);
            if (auto area = AreaOf(group)) area->Add(cloud);
            if (cloud->PrefabName == k_hidden) cloud->m_root->SetActive(false);  // until its area appears
        }
}

std::string FogMap::GetFogPrefabName(FogGroupID group, const LevelData& level) {
    static const FogGroupID lastHiddenWork = ParseEnum<FogGroupID>("WorkFog_31").value();
    if (CloudDungeon::IsCloudDungeonFogId(group)) return PrefabOfGoal(GameActionTypeID::CloudDungeon);
    if (CloudDungeon::IsWorkFogID(group))
        return PrefabOfGoal(group > lastHiddenWork ? GameActionTypeID::WorkFogSnail
                                                   : GameActionTypeID::WorkFog);
    Shared<Goal> goal = level.Goals().FogGoals.Get(group);
    return PrefabOfGoal(goal ? goal->GoalType() : GameActionTypeID::None);
}

/// Created with its marker for the first cloud.
Ref<Component_FogArea> FogMap::AreaOf(FogGroupID group) {
    if (const auto* known = FogAreas.TryGetValue(group)) return *known;
    bool isKeyed = CloudDungeon::IsCloudDungeonFogId(group) || CloudDungeon::IsWorkFogID(group);
    Shared<Goal> goal = m_board->m_ownerLevel->Data.Goals().FogGoals.Get(group);
    if (!isKeyed && !goal)
        ReportFault("No goal lifts the fog of group " + EnumText(group) + " in " + m_board->m_ownerLevel->ID);
    Ref<DrawnObject> marker =
        DrawnObject::Create(isKeyed ? "FloatingTextPro_CloudDungeon_Fog_Goal" : "FloatingTextPro_Fog_Goal",
                            CreateReason::FogGoal);
    auto area = marker ? marker->GetComponent<Component_FogArea>() : nullptr;
    if (!area) return nullptr;
    area->Init(m_board, group, goal);
    if (int land = area->PremiumID(); land >= 4) PremiumFogAreas.Set(land, area);
    return FogAreas.Set(group, area);
}

void FogMap::SetVisibilityOfFogUI() {
    for (const auto& [group, area] : FogAreas) {
        if (CloudDungeon::IsCloudDungeonFogId(group))
            if (Ref<Cell> keyhole = CloudDungeon::FindKeyholeCellForFogId(group);
                keyhole && keyhole->IsUnlocked)
                area->Unfog();
        area->SetVisibilityBasedOnNeighbors();
    }
}

void FogMap::AppearUnlockFogs() {
    if (!m_unlockedFogArea.Contains(k_firstAddedPart)) m_unlockedFogArea.Add(k_firstAddedPart);
    for (const std::string& name : m_unlockedFogArea) {
        ShowAddedPart(name);
        const List<FogGroupID>* groups = m_board->m_mapData.QueryFogGroupsByMapName(name);
        if (!groups) continue;
        for (FogGroupID group : *groups)
            if (CloudDungeon::IsWorkFogID(group) && !m_board->IsWorkKeyExist(group))
                if (auto area = FogAreas[group]) area->Unfog();
    }
    for (const std::string& name : m_unlockedFogAreaGroup)
        if (auto area = FogAreas[Globals::GetEnumValue<FogGroupID>(name)]) area->Unfog();
}

void FogMap::ShowAddedPart(const std::string& mapName) const {
    const List<FogGroupID>* groups = m_board->m_mapData.QueryFogGroupsByMapName(mapName);
    if (!groups) return;
    for (FogGroupID group : *groups)
        if (auto area = FogAreas[group]) area->Appear();
}

// ---- The places ----

bool FogMap::FoggedAt(int x, int y) const {
    if (m_fogMap.Contains(x, y)) return m_fogMap.Get(x, y) != FogGroupID::NONE;
    bool isColumn = x < 0 || x >= m_fogMap.Width();
    ReportFault(std::string("Fog Map ") + (isColumn ? "x" : "y") +
                " index out of bounds: " + std::to_string(isColumn ? x : y));
    return false;
}

void FogMap::Set(int x, int y, FogGroupID group) {
    if (m_fogMap.Contains(x, y))
        m_fogMap.Set(x, y, group);
    else
        FoggedAt(x, y);  // reports it
}

Ref<Component_FogArea> FogMap::GetFogAreaAt(int x, int y) const {
    FogGroupID group = GetFogGroupId(x, y);
    return group == FogGroupID::NONE ? nullptr : FogAreas[group];
}

Ref<Component_FogArea> FogMap::GetPremiumFogArea(GameActionTypeID land) const {
    for (const auto& [group, area] : FogAreas)
        if (area->FogGoal() && area->FogGoal()->GoalType() == land) return area;
    return nullptr;
}

// ---- What the player opened ----

void FogMap::UnlockMap(FogGroupID group, const std::string& mapName) {
    if (!mapName.empty() && !m_unlockedFogArea.Contains(mapName)) m_unlockedFogArea.Add(mapName);
    std::string name = EnumText(group);
    if (group != FogGroupID::NONE && !m_unlockedFogAreaGroup.Contains(name)) m_unlockedFogAreaGroup.Add(name);
}

SaveData_FogMap FogMap::GetSaveDataObject() const {
    return {m_fogMap, m_unlockedFogArea.Items(), m_unlockedFogAreaGroup.Items()};
}
