#pragma once

/// The behaviours of taps that belong to no other part of the game.
void RegisterTapCalls();
/// And those of an object's life.
void RegisterObjectCalls();
