#pragma once
#include <string>

#include "engine/core/Callback.h"

/// How the start of the device's SDK went.
struct InitResult {
    bool Success = false;
    std::string Msg;
    bool EnterGame = true;  // else the game can't begin
};

/// The shop that the game came from, at the points of the game's life that concern it.
struct IChannel {
    virtual ~IChannel() = default;
    virtual void OnInit(Callback<void(InitResult)> callback) = 0;
    virtual void EnterLoginScene() = 0;
    virtual void EnterGame() = 0;
    /// Some shops see the player off themselves; else `exit` does.
    virtual void TryExit(Callback<void()> exit) = 0;
};
