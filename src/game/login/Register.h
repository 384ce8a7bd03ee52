#pragma once

/// Names the components of the login.
void RegisterAccount();
/// In the developer's panel.
void AddAccountOptions();
