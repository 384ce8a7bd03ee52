#pragma once
#include "engine/core/Component.h"

/// Leads to what was found last. It shares its place with other buttons.
class HUD_Button_Discovery : public Component {
public:
    /// That of the level; none elsewhere.
    static Ref<HUD_Button_Discovery> Instance();
    static Ref<Node> DiscoveryButtonObj();
    static bool WantsToShow();

    void Pressed();
    static void Describe(Fields<HUD_Button_Discovery>& fields);
};
