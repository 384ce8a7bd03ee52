#pragma once

/// Names the objects' components, tables and scripts' commands.
void RegisterObjects();
/// In the developer's panel: for what is selected, and for all that stands in the camp.
void AddCampTools();
