#pragma once

/// Names the components of the server's client.
void RegisterServerClient();
/// In the developer's panel.
void AddServerOptions();
