#pragma once
#include "engine/core/Component.h"

/// A component that only matters on screen: `OnSight` reports when it becomes on and in sight, and
/// when it no longer is both.
class ScreenComponent : public Component {
public:
    void OnEnable() override {
        if (GetNode()->IsInSight()) OnSight(true);
    }
    void OnDisable() override { OnSight(false); }
};
