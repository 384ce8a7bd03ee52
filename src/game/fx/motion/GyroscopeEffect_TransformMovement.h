#pragma once
#include "engine/core/Component.h"

/// Moves a node as the device is tilted, relative to how it was held when the node appeared.
class GyroscopeEffect_TransformMovement : public Component {
public:
    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    static void Describe(Fields<GyroscopeEffect_TransformMovement>& fields);

private:
    float m_xMovementPerDegreeRotation = 1, m_yMovementPerDegreeRotation = 1;
    bool m_rotateAroundZWithYaw = false;
};
