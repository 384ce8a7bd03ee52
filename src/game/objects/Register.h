#pragma once
#include <string>

/// Registers the objects' components, tables and script commands.
void RegisterObjects();
/// For the developer panel: tools for the selected object, and for everything in the camp.
void AddCampTools();
// For the developer panel: new objects, tests with existing ones, and the work on lands.
void AddSpawnOptions();
const std::string& NameToSpawn();  // as typed there
void AddObjectOptions();
void AddFarmOptions();
