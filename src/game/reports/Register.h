#pragma once

void RegisterServices();
/// In the developer's panel.
void AddServiceOptions();
