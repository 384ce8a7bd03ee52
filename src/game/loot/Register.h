#pragma once

void RegisterLoot();
void AddBubbleOptions();  // in the developer's panel
