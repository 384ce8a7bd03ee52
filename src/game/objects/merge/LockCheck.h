#pragma once
#include <string>

/// Checks what must hold while nothing covers the game: the player can tap, zoom and press the back key, and
/// the board moves. Popups, films, the shop and tips block these, and must unblock them again. One line per
/// lock left on; empty if there are none.
std::string LocksLeftOn();
