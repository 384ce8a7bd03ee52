#pragma once

/// Reports regularly that a new player is still there. The game has no such service yet.
struct IPingService {
    virtual ~IPingService() = default;
    virtual void SetInterval(double milliseconds) = 0;
};
