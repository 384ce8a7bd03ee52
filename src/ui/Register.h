#pragma once

/// Names the components of the game's screens.
void RegisterGameUi();
