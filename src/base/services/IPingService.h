#pragma once

/// Reports now and then that a new player is still there. The game has none so far.
struct IPingService {
    virtual ~IPingService() = default;
    virtual void SetInterval(double milliseconds) = 0;
};
