#pragma once
#include "engine/core/Ref.h"

class Component_MonsterHome;
class DrawnObject;

/// How dragons move while they work.
struct MonsterAnim {
    static constexpr float k_PlayGoInside_AnimTime = 0.5f;
    static constexpr const char *k_BuildMonsterAnimName = "Build_MonsterAnim",
                                *k_HarvestMonsterAnimName = "Harvest_MonsterAnim",
                                *k_GoInsideAnimName = "Go Inside Home - Scale";

    static void PlayBuild(Ref<DrawnObject> dragon);
    static void StopBuild(Ref<DrawnObject> dragon);
    static void PlayHarvest(Ref<DrawnObject> dragon);
    static void StopHarvest(Ref<DrawnObject> dragon);
    /// The dragon shrinks through the door, and the house shakes.
    static void PlayGoInside(Ref<DrawnObject> dragon, Ref<DrawnObject> house);
    /// It was called back: restores its size.
    static void StopGoInside(Ref<DrawnObject> dragon);
};
