#pragma once
#include "core/app/GlobalDefine.h"

/// Where bubbles land when they leave the machine.
struct OrbMachineAreaMgr {
    enum class MachineAreaType { Pick, Merge };  // for single ones, and for the merged one
    static Vector3 GetRandomPosition(MachineAreaType type);
    /// A random place in one of the areas.
    static Vector3 GetRandomPosition(const OrbMachineMergeAreas& areas);
    /// The rotation is counterclockwise, in degrees.
    static Vector3 GetRandomPosition(Vector3 center, Vector2 size, float rotation);
};
