#pragma once
#include "engine/core/Component.h"

class DrawnObject;

/// Lets an object's particles run out when it dies.
class Component_ParticleStopDeath : public Component {
public:
    void Start() override;
    void Update() override;

private:
    Ref<DrawnObject> owner;
    bool m_stopped = false;
};
