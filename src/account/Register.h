#pragma once

/// Names the components of the login.
void RegisterAccount();
