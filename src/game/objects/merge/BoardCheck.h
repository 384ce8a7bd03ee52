#pragma once
#include <string>

/// Checks what must hold between any two frames: objects and cells agree on what stands where, and nothing
/// waits for a merge that never comes. One line per fault; empty if there are none.
std::string BoardFaults();
/// Ends a headless script at the first fault of the board, lock left on, or odd look of something at rest.
/// Developers can switch it on in any game. Runs after each frame.
void EndScriptOnFault();
