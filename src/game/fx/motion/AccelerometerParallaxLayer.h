#pragma once
#include "engine/core/Component.h"

class Accelerometer;

/// Scenery that shifts when the player tilts the device, and glides back while the camera moves.
class AccelerometerParallaxLayer : public Component {
public:
    void Start() override;
    void LateUpdate() override;

    float m_acclerometerSensitivity = 0;  // world units for the full tilt; may be negative
    static void Describe(Fields<AccelerometerParallaxLayer>& fields);

private:
    Ref<Accelerometer> m_accelerometer;  // without one, the layer stays in place
    Vector3 m_startingLocalPosition;
};
