#pragma once
#include "engine/core/Shared.h"

class ModalDialogDefinition;

struct NewVersion {
    /// Announces a newer version once per run, and leads to it; none if there isn't one.
    static Shared<ModalDialogDefinition> TakeDue();
};
