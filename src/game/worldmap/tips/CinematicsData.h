#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/core/Ptr.h"

/// Before a tip is shown, or after it was read.
ENUM(CinematicsTiming, Before, After)

/// The camera shows something, or a picture takes the whole screen.
struct CinematicsData {
    std::string ID;
    TemplateName screenTakeoverId;
    CinematicsTiming timing = CinematicsTiming::Before;
    float ScreenPositionX = 0, ScreenPositionY = 0;
    float Zoom = 0;          // half the height of the view; below 1 it stays, at 0 nothing is said about it
    std::string TargetName;  // of the controller's targets, or
    LevelName LevelId;       // a place of the world map, or the position
    float TransitionDuration = 0;  // seconds, of the way there
    float CinematicDuration = 0;   // it ends by itself so long after the arrival; 0: somebody else ends it
    std::string CustomAnimationId;

    static Ptr<const CinematicsData> Find(const std::string& id);
    static void Register();
    static void Describe(Fields<CinematicsData>& fields);
};
