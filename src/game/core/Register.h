#pragma once

/// Names the components that start the game and hold its scenes.
void RegisterCore();
