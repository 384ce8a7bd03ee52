#pragma once

void RegisterEvents();
/// For the developer panel.
void AddEventOptions();
