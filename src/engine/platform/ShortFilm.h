#pragma once
#include "engine/core/Task.h"

/// Lanterns drift over the fen for five seconds, in place of an advertisement; the game gets no input
/// meanwhile.
Task<> PlayShortFilm();
