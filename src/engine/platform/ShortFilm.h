#pragma once
#include "engine/core/Task.h"

/// Instead of an advertisement, lanterns drift over the fen for five seconds; the game gets no input.
Task<> PlayShortFilm();
