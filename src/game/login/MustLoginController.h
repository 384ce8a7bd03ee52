#pragma once
#include "login/ILoginController.h"

/// Decides who may enter: only players who are signed in and, if the device protects minors, only at
/// permitted times; `TellName` if it doesn't know yet who they are.
struct MustLoginController : ILoginController {
    Task<Answer> CanEnterGame() override;
};
