#pragma once

/// A part of the bubble machine that follows the player's visits to the camp.
struct IOrbMachineMgr {
    virtual ~IOrbMachineMgr() = default;
    virtual void OnEnterHome() {}
    virtual void OnExitHome() {}
    /// Called once per second, with the game's time in seconds.
    virtual void OnTick(double time) = 0;
};
