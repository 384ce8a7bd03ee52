#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;
class Monster;

struct MonsterExtension {
    /// The dragon walks to the land and goes inside. False when it doesn't get there, at once when somebody
    /// else uses the land. The camera may go along.
    static Task<bool> SetFarmingTask(Ref<Monster> dragon, Ref<DrawnObject> land, bool follow);
};
