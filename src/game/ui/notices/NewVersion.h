#pragma once
#include "engine/core/Shared.h"

class ModalDialogDefinition;

struct NewVersion {
    /// Tells once in a run that there is a newer version, and leads to it; none while there isn't.
    static Shared<ModalDialogDefinition> TakeDue();
};
