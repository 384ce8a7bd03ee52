#pragma once

void RegisterDevtools();
/// For the developer panel.
void AddGeneralOptions();
void AddTestOptions();
/// Also adds the console command "server".
void AddServerOptions();
