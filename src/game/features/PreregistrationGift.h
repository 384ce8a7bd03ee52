#pragma once
#include "engine/core/Shared.h"

class ModalDialogDefinition;

/// For those in Japan who had asked for the game before it opened. It waited in the camp until 8 September
/// 2020.
struct PreregistrationGift {
    static void Register();
    /// What tells of it; none where it isn't given.
    static Shared<ModalDialogDefinition> TryGive();
};
