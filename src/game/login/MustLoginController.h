#pragma once
#include "login/ILoginController.h"

/// Who may enter the game: only who is signed in, and, where the device watches over the young, only while
/// they may play: `TellName` when it doesn't know yet who he is.
struct MustLoginController : ILoginController {
    Task<Answer> CanEnterGame() override;
};
