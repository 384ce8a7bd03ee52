#pragma once

/// Names the components of the game's screens.
void RegisterGameUi();
void AddScreenOptions();  // in the developer's panel
