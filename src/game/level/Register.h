#pragma once

/// For the developer panel: going to places, and past them.
void AddLevelOptions();
/// Registers the files in which levels are saved.
void RegisterLevels();
