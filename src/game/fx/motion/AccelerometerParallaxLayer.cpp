#include "fx/motion/AccelerometerParallaxLayer.h"

#include "fx/motion/Accelerometer.h"

namespace {
constexpr float k_collapseRate = 0.3f;  // of the shift, per frame
}

void AccelerometerParallaxLayer::Describe(Fields<AccelerometerParallaxLayer>& fields) {
    fields.Add<&AccelerometerParallaxLayer::m_acclerometerSensitivity>();
}

void AccelerometerParallaxLayer::Start() {
    m_accelerometer = Accelerometer::Instance();
    m_startingLocalPosition = GetNode()->LocalPosition();
}

void AccelerometerParallaxLayer::LateUpdate() {
    if (!m_accelerometer) return;
    Vector2 shift = GetNode()->LocalPosition() - m_startingLocalPosition;
    if (m_accelerometer->CameraConsideredStill()) {
        Vector3 tilt = m_accelerometer->CameraRestDeltaSmoothed;
        shift = Vector2(Clamp(tilt.x, -1.f, 1.f), Clamp(tilt.y, -1.f, 1.f)) * m_acclerometerSensitivity;
    } else {
        shift *= 1 - k_collapseRate;
    }
    Vector3 place = m_startingLocalPosition + Vector3(shift);
    if (place != GetNode()->LocalPosition()) GetNode()->SetLocalPosition(place);
}
