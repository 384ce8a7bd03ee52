#pragma once

/// Registers the components of the game's screens.
void RegisterGameUi();
void AddScreenOptions();  // for the developer panel
