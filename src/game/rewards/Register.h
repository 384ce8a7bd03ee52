#pragma once

/// What waits for the player on the server.
void RegisterRewards();
