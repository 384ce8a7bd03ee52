#pragma once
#include "engine/core/Ref.h"

class Cell;
class DrawnObject;
enum class FogGroupID : int;

/// Fog that opens when its key is laid into its keyhole, a cell of the board.
struct CloudDungeon {
    static bool IsCloudDungeonFogId(FogGroupID group);  // "Key_A" and its like
    static bool IsWorkFogID(FogGroupID group);          // "WorkFog_1" and its like
    static bool FitsKeyhole(Ref<DrawnObject> possibleKey, Ref<Cell> keyhole);
    /// Clears the fog that the keyhole's key opens.
    static void UnlockCloudDungeon(FogGroupID group);
    /// Whether the map has dead land that fog still hides.
    static bool IsThereAnyCellWithFogAndDead();
};
