#pragma once
#include "engine/core/Enum.h"

/// When a scene of play is there: the camp with all that stands in it, play in the camp, play in any level
/// (the camp, too), the world map. And each minute that the camp or the map stays open: who leaves the game
/// on for days finds there what he would find after a start.
ENUM(SceneMoment, CampLoaded, CampBegun, LevelBegun, MapBegun, StaysOpen)

/// What folders do at such a moment, each time. They register it as they do with `LoadScript`; several at one
/// moment run in the order of their registration, and one that fails keeps none of the others from it.
struct SceneScript {
    static void At(SceneMoment moment, void (*act)());
    static void Run(SceneMoment moment);
};
