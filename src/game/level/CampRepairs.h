#pragma once

class MapData;
struct SaveData_Level;

/// What the saves of old camps need before the board is built from them.
struct CampRepairs {
    static void Run(SaveData_Level& save, const MapData& map);
};
