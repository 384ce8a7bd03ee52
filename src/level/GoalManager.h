#pragma once
#include "engine/core/List.h"
#include "engine/core/Ref.h"

class DrawnObject;

/// Counts what the player does towards the goals of the level. So far only dragon power counts.
struct GoalManager {
    static void HealLandCell() {}
    static void AllLandHealed() {}
    static void MatchOnDeadLand(Ref<DrawnObject>) {}
    static void HaveObjects(Ref<DrawnObject>) {}
    static void DragonPowerChanged();
    static void ZomblinKilled() {}
    static void CheckForLevelCompletion(const List<Ref<DrawnObject>>&) {}
};
