#pragma once
#include <string>

/// What must be true while nothing lies over the game: the player can tap, zoom and press the back key, and
/// the board moves. Popups, films, the shop and tips take that from him, and must give it back. A line for
/// each that didn't; empty without one.
std::string LocksLeftOn();
