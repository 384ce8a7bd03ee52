#pragma once
#include "engine/core/Component.h"

/// Where the interface hangs that stands on the board: over everything, or between things and what flies.
class GUI_InWorld : public Component {
public:
    Ref<Node> OverWorldUI, FlyingShadowUI;

    static void Describe(Fields<GUI_InWorld>& fields) {
        fields.Require<&GUI_InWorld::OverWorldUI>().Require<&GUI_InWorld::FlyingShadowUI>();
    }
};
