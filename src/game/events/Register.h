#pragma once

void RegisterEvents();
/// In the developer's panel.
void AddEventOptions();
