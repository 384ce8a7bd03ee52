#pragma once
#include "engine/core/Shared.h"

class ModalDialogDefinition;

/// For players in Japan who had signed up before the game opened. It waited in their camp
/// until 8 September 2020.
struct PreregistrationGift {
    static void Register();
    /// The popup that announces it; none if it isn't given.
    static Shared<ModalDialogDefinition> TryGive();
};
