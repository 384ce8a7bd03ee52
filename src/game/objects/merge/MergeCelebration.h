#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;

/// When a merge made something rare, the camera stays with it, and it is cheered.
/// `hasWonder`: one of the things that came beside the output is a wonder.
void CelebrateMerge(Ref<DrawnObject> output, bool hasWonder);

/// The first one in a player's life hatches in a level. It stays there, and the guide says so.
Task<> CelebrateFirstDragonInLevel(Ref<DrawnObject> dragon);
