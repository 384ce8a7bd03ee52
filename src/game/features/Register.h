#pragma once

void RegisterFeatures();
void AddFarmOptions();      // in the developer's panel
void AddWorkshopOptions();  // in the developer's panel
