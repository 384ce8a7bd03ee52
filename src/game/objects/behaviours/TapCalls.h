#pragma once
#include "engine/core/Ref.h"

class DrawnObject;

/// The behaviours of taps that belong to no other part of the game.
void RegisterTapCalls();
/// The behaviours of an object's life.
void RegisterObjectCalls();

/// For things that show a panel when tapped, and hide it at the next tap: whether this tap does so. The
/// second tap of a double tap doesn't, because it would undo the first.
bool TapSwitchesPanels(const Ref<DrawnObject>& tapped);
