#pragma once
#include "engine/core/Component.h"

/// A component that only serves the screen: `OnSight` says when it is on and in sight, and when no longer
/// both.
class ScreenComponent : public Component {
public:
    void OnEnable() override {
        if (GetNode()->IsInSight()) OnSight(true);
    }
    void OnDisable() override { OnSight(false); }
};
