#pragma once
#include "engine/core/Object.h"
#include "engine/core/Task.h"

/// Decides who may enter the game.
struct ILoginController : Object {
    enum class Answer { Enter, Stay, SignIn, TellName };
    virtual Task<Answer> CanEnterGame() = 0;
    /// Called when the player enters: the saves are open, and the game is about to load.
    virtual void PlayGame() {}
};

/// Used until the panel has started: players who are signed in may enter, and nobody is asked anything.
struct DefaultLoginController : ILoginController {
    Task<Answer> CanEnterGame() override;
};
