#pragma once

/// Registers the components of the login.
void RegisterAccount();
/// For the developer panel.
void AddAccountOptions();
