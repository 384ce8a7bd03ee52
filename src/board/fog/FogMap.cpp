#include "board/fog/FogMap.h"

#include "board/fog/CloudDungeon.h"
#include "board/grid/Board.h"
#include "engine/core/Scene.h"

FogMap::FogMap(const MapData& map, const SaveData_FogMap* saved) : m_clouds(map.Width(), map.Height()) {
    if (saved) {
        m_unlockedFogArea = List<std::string>(saved->m_unlockedFogArea);
        m_unlockedFogAreaGroup = List<std::string>(saved->m_unlockedFogAreaGroups);
    }
    m_fogMap = Grid<FogGroupID>(map.Width(), map.Height());
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height(); ++y) {
            Ptr<TiledTile> tile = map.Tile(MapTileLayerID::Fog, x, y);
            bool wasClear = saved && saved->m_fogGroupIDMap.Contains(x, y) &&
                            saved->m_fogGroupIDMap.Get(x, y) == FogGroupID::NONE;
            if (tile && !wasClear) m_fogMap.Set(x, y, tile->FogGroup);
        }
}

void FogMap::FinishInitialization(Ref<Node> board) {
    for (int x = 0; x < m_fogMap.Width(); ++x)
        for (int y = 0; y < m_fogMap.Height(); ++y) {
            if (IsClearAt(x, y)) continue;
            bool needsKey = CloudDungeon::IsCloudDungeonFogId(GetFogGroupId(x, y));
            Ptr<Template> prefab = PrefabDB::GetPrefab(needsKey ? "Fog_Cloud_Dungeon" : "Fog_Purple");
            Ref<Node> cloud = prefab ? prefab->Create(board) : nullptr;
            if (!cloud) continue;
            Vector2 center = Board::MapGridToWorld(float(x) + 0.5f, float(y) + 0.5f);
            cloud->SetPosition({center, center.y});
            m_clouds.Set(x, y, cloud);
        }
}

void FogMap::Set(int x, int y, FogGroupID group) {
    if (!m_fogMap.Contains(x, y)) return;
    m_fogMap.Set(x, y, group);
    if (group == FogGroupID::NONE) Destroy(m_clouds.Get(x, y));
}

void FogMap::UnlockMap(FogGroupID group, const std::string& mapName) {
    if (!mapName.empty() && !m_unlockedFogArea.Contains(mapName)) m_unlockedFogArea.Add(mapName);
    std::string name = EnumText(group);
    if (group != FogGroupID::NONE && !m_unlockedFogAreaGroup.Contains(name)) m_unlockedFogAreaGroup.Add(name);
}

SaveData_FogMap FogMap::GetSaveDataObject() const {
    return {m_fogMap, m_unlockedFogArea.Items(), m_unlockedFogAreaGroup.Items()};
}
