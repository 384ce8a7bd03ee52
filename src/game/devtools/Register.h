#pragma once

void RegisterDevtools();
/// In the developer's panel.
void AddGeneralOptions();
void AddTestOptions();
/// And the console's command "server".
void AddServerOptions();
