#pragma once
#include "engine/core/Component.h"

/// While it is on, the level stands still.
class Component_NGUI_IsModal : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    static bool AreAnyPopupsShowing();
    /// Includes screens that the back key closes, such as the shop: windows that open by themselves wait.
    static bool IsPlayerBusy();
};
