#pragma once
#include "board/grid/MapData.h"
#include "engine/core/Node.h"
#include "save/records/LevelRecords.h"

/// Which places of the board lie under fog. A place has no cell until its fog is gone.
class FogMap {
public:
    FogMap() = default;
    /// As saved, or as the map has it.
    FogMap(const MapData& map, const SaveData_FogMap* saved);

    /// Lays the clouds over the board.
    void FinishInitialization(Ref<Node> board);

    FogGroupID GetFogGroupId(int x, int y) const { return m_fogMap.Get(x, y); }
    bool FoggedAt(int x, int y) const { return GetFogGroupId(x, y) != FogGroupID::NONE; }
    bool IsClearAt(int x, int y) const { return !FoggedAt(x, y); }
    /// Takes the cloud away where there is none any more.
    void Set(int x, int y, FogGroupID group);

    /// Remembers what the player opened: an added part of the map, and a group.
    void UnlockMap(FogGroupID group, const std::string& mapName);
    SaveData_FogMap GetSaveDataObject() const;

private:
    Grid<FogGroupID> m_fogMap;
    Grid<Ref<Node>> m_clouds;
    List<std::string> m_unlockedFogArea, m_unlockedFogAreaGroup;
};
