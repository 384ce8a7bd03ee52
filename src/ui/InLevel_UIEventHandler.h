#pragma once
#include "engine/core/Ref.h"

class Component_FogArea;

/// What the interface over a level shows when something happens on the board.
struct InLevel_UIEventHandler {
    /// What lifts the fog, and how much of it is done.
    static void TryShowFogGoalInfoPanel(Ref<Component_FogArea> area);
    /// That the fog waits for a key.
    static void ShowCloudDungeonLockPanel(Ref<Component_FogArea> area);
};
