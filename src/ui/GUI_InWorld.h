#pragma once
#include "engine/core/Component.h"

/// Where the interface hangs that stands on the board: over everything, or between things and what flies.
class GUI_InWorld : public Component {
public:
    Ref<Node> m_overWorldUIRoot, m_flyingShadowUIRoot;

    static void Describe(Fields<GUI_InWorld>& fields) {
        fields.Require("overWorldUIRoot", &GUI_InWorld::m_overWorldUIRoot)
            .Require("flyingShadowUIRoot", &GUI_InWorld::m_flyingShadowUIRoot);
    }
};
