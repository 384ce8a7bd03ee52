#pragma once
#include "engine/core/Component.h"
#include "engine/core/Log.h"

/// Retired; a template that still has it is told so.
class Component_LifeAppointment : public Component {
public:
    void Awake() override {
        LogError("Component_LifeAppointment is deprecated, gameObject=" + GetNode()->Name());
    }
};
