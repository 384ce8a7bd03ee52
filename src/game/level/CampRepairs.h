#pragma once

class MapData;
struct SaveData_Level;

/// Repairs to the saves of old camps, before the board is built from them.
struct CampRepairs {
    static void Run(SaveData_Level& save, const MapData& map);
};
