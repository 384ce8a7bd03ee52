#pragma once

void RegisterServerClient();
/// In the developer's panel.
void AddServerOptions();
