#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;

/// Whether the player could watch a film now: not during a drag, which would end up elsewhere, nor under a
/// window, which would hide it, even if that is only about to open.
bool CanFilmBegin();

/// Celebrates a merge that made something rare, and keeps the camera on it.
/// `hasWonder`: one of the extra results is a wonder.
void CelebrateMerge(Ref<DrawnObject> output, bool hasWonder);

/// A player's very first dragon hatches in a level. It stays there, as the guide explains.
Task<> CelebrateFirstDragonInLevel(Ref<DrawnObject> dragon);
