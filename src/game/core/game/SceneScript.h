#pragma once
#include "engine/core/Enum.h"

/// The moments when a scene of play opens: a level's save has been read, and its board comes next; the camp
/// with everything in it; play in the camp; the screen over any level (including the camp), and play there;
/// the world map. And each minute that the camp or the map stays open, so that players who leave the game on
/// for days find there what they would find after a start.
ENUM(SceneMoment, BeforeBoard, CampLoaded, CampBegun, LevelShown, LevelBegun, MapBegun, StaysOpen)

/// What folders do at such a moment, every time. They register it as with `LoadScript`; several at one moment
/// run in the order of registration, and a failure doesn't stop the others.
struct SceneScript {
    static void At(SceneMoment moment, void (*act)());
    static void Run(SceneMoment moment);
};
