#pragma once
#include "engine/core/Component.h"
#include "engine/core/Log.h"

/// Retired; templates that still have it are reported.
class Component_LifeAppointment : public Component {
public:
    void Awake() override {
        LogError("Component_LifeAppointment is deprecated, gameObject=" + GetNode()->Name());
    }
};
