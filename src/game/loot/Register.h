#pragma once

void RegisterLoot();
void AddBubbleOptions();  // for the developer panel
