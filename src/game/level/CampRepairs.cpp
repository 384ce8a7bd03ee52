#include "level/CampRepairs.h"

#include "board/grid/Board.h"
#include "core/objects/Globals.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "level/ConfigMgr.h"
#include "level/GameActionHandler.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr int k_heightBeforePremiumLand = 25;

/// For a while, prices of land and levels were saved as 0. True if there were any.
bool RestorePrices(SaveData_Level& save) {
    const std::vector<GoalData>* goals = ConfigMgr::Instance()->GetGoalsByLevelID(Globals::k_homeLevelID);
    if (!goals) return false;
    bool isAny = false;
    for (SaveData_Goal& record : save.m_goals) {
        if (record.m_PlusCompleted || record.m_skipCost || record.m_Resource || record.m_Score) continue;
        auto goal = std::ranges::find(*goals, record.m_localID, &GoalData::GoalID);
        bool hasPrice = goal != goals->end() && (goal->ObjectiveType == GameActionTypeID::DragonPowerPlus ||
                                                 goal->ObjectiveType == GameActionTypeID::UnlockLevel);
        if (!hasPrice) continue;
        record.m_skipCost = goal->PremiumCost;
        record.m_Resource = goal->ResourceCost;
        record.m_Score = goal->ScoreCost;
        isAny = true;
    }
    return isAny;
}

void RestorePricesOnce(SaveData_Level& save) {
    constexpr const char* k_done = "FEN_SAVE_GOAL_4_FIXED3";
    auto* store = ServiceLocator::Instance().TryGetService<IPersistencyService>();
    if (!store || store->GetBool(k_done)) return;
    std::string camp = ZoSaveLoad::GetLevelFileName(Globals::k_homeLevelID);
    if (!RestorePrices(save) || ZoSaveLoad::Save(save, camp)) ZoSaveLoad::MarkOnceSaved(k_done).Forget();
}

/// Premium land was added at the bottom: everything moves up, and the new rows get the map's fog.
void MakeRoomForPremiumLand(SaveData_Level& save, const MapData& map) {
    if (!save.m_boardData) return;
    Grid<FogGroupID>& fog = save.m_boardData->m_fogMapData.m_fogGroupIDMap;
    const int added = map.Height() - k_heightBeforePremiumLand;
    if (fog.Height() != k_heightBeforePremiumLand || added <= 0) return;

    Grid<FogGroupID> larger(fog.Width(), map.Height());
    for (int x = 0; x < fog.Width(); ++x) {
        for (int y = 0; y < added; ++y)
            if (Ptr<TiledTile> tile = map.Tile(MapTileLayerID::Fog, x, y)) larger.Set(x, y, tile->FogGroup);
        for (int y = 0; y < fog.Height(); ++y) larger.Set(x, y + added, fog.Get(x, y));
    }
    fog = std::move(larger);
    for (SaveData_Cell& cell : save.m_boardData->m_cellsData) cell.m_yIndex += added;
    Vector2 way = Board::MapGridToWorld(0, float(added));
    for (SaveData_DrawnObject& object : save.m_drawnObjectsData)
        object.m_position = object.m_position + Vector3(way.x, way.y);
    LogInfo("Migrated old camp data for premium land");
}
}  // namespace

void CampRepairs::Run(SaveData_Level& save, const MapData& map) {
    MakeRoomForPremiumLand(save, map);
    RestorePricesOnce(save);
}
