#pragma once

/// Registers the rewards that wait on the server.
void RegisterRewards();
