#pragma once
#include "engine/core/Component.h"

/// While it is on, a level stands still.
class Component_NGUI_IsModal : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    static bool AreAnyPopupsShowing();
    /// Also screens that the back key closes, such as the shop: what opens by itself waits for them.
    static bool IsPlayerBusy();
};
