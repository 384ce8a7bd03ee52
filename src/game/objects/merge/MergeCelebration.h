#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;

/// Celebrates a merge that made something rare, and keeps the camera on it.
/// `hasWonder`: one of the extra results is a wonder.
void CelebrateMerge(Ref<DrawnObject> output, bool hasWonder);

/// A player's very first dragon hatches in a level. It stays there, as the guide explains.
Task<> CelebrateFirstDragonInLevel(Ref<DrawnObject> dragon);
