#pragma once
#include <string>

/// What must be true between any two frames: objects and cells agree on who stands where, and nobody waits
/// for a merge that never comes. A line for each fault; empty without one.
std::string BoardFaults();
/// Ends a script that plays without a window at the first fault of the board, lock that was left on, or odd
/// look of what is at rest; developers may have it look in any game. After each frame.
void EndScriptOnFault();
