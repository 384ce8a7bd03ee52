#pragma once
#include "engine/core/Component.h"

/// Opens the first discovery that the player hasn't seen. Shares its place with other buttons.
class HUD_Button_Discovery : public Component {
public:
    /// The one in the level; none elsewhere.
    static Ref<HUD_Button_Discovery> Instance();
    static Ref<Node> DiscoveryButtonObj();
    static bool WantsToShow();

    void Pressed();
    static void Describe(Fields<HUD_Button_Discovery>& fields);
};
