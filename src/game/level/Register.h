#pragma once

/// In the developer's panel: to places, and past them.
void AddLevelOptions();
/// Names the files in which levels are saved.
void RegisterLevels();
