#pragma once
#include "core/app/GlobalDefine.h"

/// Where bubbles land that leave the machine.
struct OrbMachineAreaMgr {
    enum class MachineAreaType { Pick, Merge };  // of single ones, and of that which all became
    static Vector3 GetRandomPosition(MachineAreaType type);
    /// Anywhere in one of the areas.
    static Vector3 GetRandomPosition(const OrbMachineMergeAreas& areas);
    /// The rotation is in degrees, against the clock.
    static Vector3 GetRandomPosition(Vector3 center, Vector2 size, float rotation);
};
