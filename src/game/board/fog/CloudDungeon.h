#pragma once
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"

class Cell;
class Component_KeyObject;
class DrawnObject;
class MatchObjectDefinition;
class MetaCell;
enum class FogGroupID : int;

/// Fog that opens when its key is laid into its keyhole, a cell of the board.
struct CloudDungeon {
    static bool IsCloudDungeonFogId(FogGroupID group);  // "Key_A" and its like
    static bool IsWorkFogID(FogGroupID group);          // "WorkFog_1" and its like
    static bool FitsKeyhole(Ref<DrawnObject> possibleKey, Ref<Cell> keyhole);
    /// None when no keyhole opens this fog.
    static Ref<Cell> FindKeyholeCellForFogId(FogGroupID group);
    /// The footprint's first cell waits for the key from now on, and shows its shape.
    static void MakeCellKeyhole(const MetaCell& footprint, FogGroupID group, Ptr<MatchObjectDefinition> key);
    static Ref<Component_KeyObject> CreateSilhoutte(const std::string& prefabName, const MetaCell& footprint);
    /// Clears the fog that the keyhole's key opens. Nothing once it is gone.
    static void UnlockCloudDungeon(FogGroupID group, bool createParticle);
    /// Whether the map has dead land that fog still hides.
    static bool IsThereAnyCellWithFogAndDead();
};
