#pragma once
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"

class Cell;
class Component_KeyObject;
class DrawnObject;
class MatchObjectDefinition;
class MetaCell;
enum class FogGroupID : int;

/// Fog that opens when its key is put into its keyhole, a cell of the board.
struct CloudDungeon {
    static bool IsCloudDungeonFogId(FogGroupID group);  // Such as "Key_A".
    static bool IsWorkFogID(FogGroupID group);          // Such as "WorkFog_1".
    static bool FitsKeyhole(Ref<DrawnObject> possibleKey, Ref<Cell> keyhole);
    /// None when no keyhole opens this fog.
    static Ref<Cell> FindKeyholeCellForFogId(FogGroupID group);
    /// Makes the footprint's first cell wait for the key, and show its shape.
    static void MakeCellKeyhole(const MetaCell& footprint, FogGroupID group, Ptr<MatchObjectDefinition> key);
    static Ref<Component_KeyObject> CreateSilhoutte(const std::string& prefabName, const MetaCell& footprint);
    /// Clears the fog that the keyhole's key opens, if it is still there.
    static void UnlockCloudDungeon(FogGroupID group, bool createParticle);
    /// Whether there is still dead land hidden under fog.
    static bool IsThereAnyCellWithFogAndDead();
};
