#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;
class Monster;

struct MonsterExtension {
    /// The dragon walks to the land and goes inside. False if it doesn't get there, or at once if the land is
    /// taken. The camera may follow it.
    static Task<bool> SetFarmingTask(Ref<Monster> dragon, Ref<DrawnObject> land, bool follow);
};
