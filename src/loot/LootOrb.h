#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "objects/merge/ObjectEnums.h"

class DrawnObject;

/// A bubble on the board that keeps loot for which there was no room. A tap lets it out.
struct LootOrb {
    static Ref<DrawnObject> Create(const std::string& prefabName, CreateReason reason);
    /// Where the object is, which its caller removes.
    static Ref<DrawnObject> CreateFromInstance(Ref<DrawnObject> existing);
    static void AddTreasure(Ref<DrawnObject> orb, const std::string& prefabName);
};
