#pragma once

void RegisterFeatures();
void AddWorkshopOptions();  // in the developer's panel
