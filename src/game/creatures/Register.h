#pragma once

void RegisterCreatures();
void AddCreatureOptions();  // in the developer's panel
