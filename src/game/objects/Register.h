#pragma once

/// Names the objects' components, tables and scripts' commands.
void RegisterObjects();
/// In the developer's panel: for what is selected, and for all that stands in the camp.
void AddCampTools();
// In the developer's panel: new objects, and tries with those that are there.
void AddSpawnOptions();
void AddObjectOptions();
