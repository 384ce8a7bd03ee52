#pragma once

/// The behaviours of taps that belong to no other part of the game.
void RegisterTapCalls();
/// The behaviours of an object's life.
void RegisterObjectCalls();
