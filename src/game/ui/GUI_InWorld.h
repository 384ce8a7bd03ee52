#pragma once
#include "engine/core/Component.h"

/// Parents for interface parts on the board: over everything, or between things and what flies.
class GUI_InWorld : public Component {
public:
    Ref<Node> OverWorldUI, FlyingShadowUI;

    static void Describe(Fields<GUI_InWorld>& fields) {
        fields.Require<&GUI_InWorld::OverWorldUI>().Require<&GUI_InWorld::FlyingShadowUI>();
    }
};
