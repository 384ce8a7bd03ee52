#pragma once
#include "board/grid/MapData.h"
#include "save/records/LevelRecords.h"
#include "save/records/OwnedMonstersRecord.h"

/// The camp of another player as it was last saved: its land, and the dragons of its owner.
class ZoFriendCamp {
public:
    /// Throws for a camp without a board.
    ZoFriendCamp(const SaveData_Level& camp, const SaveData_OwnedMonsters& dragons);
    ZoFriendCamp(const ZoFriendCamp&) = delete;

    const SaveData_Level level;
    const SaveData_OwnedMonsters monsters;
    const MapData map;

    FogGroupID FogAt(int x, int y) const;
    /// None for a place that isn't in the save.
    const SaveData_Cell* SavedCell(int x, int y) const { return m_cells.Get(x, y); }
    /// A key's shape lies in a locked keyhole, and is saved like the key itself.
    bool IsShapeOfKey(const SaveData_DrawnObject& record) const;
    /// Of the things and the dragons in it.
    int DragonPower() const;

private:
    MapData ReadMap() const;
    bool HasItemOver(const std::string& plotResource) const;

    Grid<const SaveData_Cell*> m_cells;
};
