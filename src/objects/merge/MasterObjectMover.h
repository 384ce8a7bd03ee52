#pragma once
#include "engine/core/Static.h"

/// Turns the finger's doings into what happens to objects. It moves none yet.
class MasterObjectMover {
public:
    static MasterObjectMover& Instance() { return Static<MasterObjectMover>(); }

    void LateUpdate_Custom() {}
    bool IsDraggingObject() const { return false; }
    bool HasSelectedObjectAndClickOnDifferentObject() const { return false; }
    /// Not at the edge of the screen, where a press selects nothing.
    bool MainActionResidesInsideSelectionArea() const;
};
