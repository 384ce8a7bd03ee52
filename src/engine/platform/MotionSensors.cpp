#include "engine/platform/MotionSensors.h"

#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/Launch.h"

namespace {
constexpr float k_tiltAtTheEdge = 0.3f;

Vector2 PointerTilt() {
    auto tilt = [](float place, int size) {
        return Clamp(place / float(size) * 2 - 1, -1.f, 1.f) * k_tiltAtTheEdge;
    };
    Vector2 pointer = Input::MousePosition();
    return {tilt(pointer.x, Screen::Width()), tilt(pointer.y, Screen::Height())};
}
}  // namespace

void MotionSensors::Read() {
    std::optional<Vector2> tilt = m_tilt;
    if (!tilt && !LaunchOptions::Get().isHeadless) tilt = PointerTilt();
    if (!tilt) return;
    hasGyroscope = true;
    acceleration = {tilt->x, tilt->y - 1, 0};
    // For small tilts, units of gravity are the same as radians.
    Vector2 turned = *tilt - m_tiltBefore;
    m_tiltBefore = *tilt;
    float seconds = Time::Delta();
    rotationRate = seconds > 0 ? Vector3(turned.y, -turned.x) / seconds : Vector3();
    attitude = Quaternion::FromAngles(Vector3(tilt->y, -tilt->x) * k_degreesPerRadian);
}
