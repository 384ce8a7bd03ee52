#pragma once

void RegisterFeatures();
void AddFarmOptions();      // for the developer panel
void AddWorkshopOptions();  // for the developer panel
