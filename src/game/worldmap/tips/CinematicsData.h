#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/core/Ptr.h"

/// When to play it: before a tip is shown, or after it was read.
ENUM(CinematicsTiming, Before, After)

/// The camera shows something, or a picture covers the whole screen.
struct CinematicsData {
    std::string ID;
    TemplateName screenTakeoverId;
    CinematicsTiming timing = CinematicsTiming::Before;
    float ScreenPositionX = 0, ScreenPositionY = 0;
    float Zoom = 0;                // half the height of the view; below 1 it stays, 0 means unspecified
    std::string TargetName;        // one of the controller's targets, or
    LevelName LevelId;             // a place on the world map, or the position
    float TransitionDuration = 0;  // seconds to get there
    float CinematicDuration = 0;   // ends by itself that long after arriving; 0: ended by other code
    std::string CustomAnimationId;

    static Ptr<const CinematicsData> Find(const std::string& id);
    static void Register();
    static void Describe(Fields<CinematicsData>& fields);
};
