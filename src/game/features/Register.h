#pragma once

void RegisterFeatures();
void AddWorkshopOptions();  // for the developer panel
