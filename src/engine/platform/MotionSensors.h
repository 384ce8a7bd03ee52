#pragma once
#include <optional>

#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"

/// What the device feels of being held and turned. On a desktop the pointer stands in: it tilts the window
/// towards itself. Where nobody plays, all stands still, but for the command "tilt".
struct MotionSensors {
    Vector3 acceleration{0, -1, 0};  // towards what is down for the screen, in units of gravity

    bool hasGyroscope = false;
    bool isGyroscopeOn = false;  // one switch for all who use it
    Vector3 rotationRate;        // radians a second
    Quaternion attitude;

    // Turning in degrees a second: about the screen's width, its height, and the way to the viewer.
    float PitchRate() const { return rotationRate.x * k_degreesPerRadian; }
    float RollRate() const { return -rotationRate.y * k_degreesPerRadian; }
    float YawRate() const { return rotationRate.z * k_degreesPerRadian; }
    Vector3 GyroAngles() const { return attitude.Angles(); }  // degrees, each 0 to 360

    /// From the next frame on it is held like this: to the right and upwards, in units of gravity.
    void Tilt(Vector2 tilt) { m_tilt = tilt; }
    /// Once a frame, before anybody asks.
    void Read();

    static MotionSensors& Get() { return Static<MotionSensors>(); }

private:
    static constexpr float k_degreesPerRadian = 57.29578f;

    std::optional<Vector2> m_tilt;  // none while nothing tilts it
    Vector2 m_tiltBefore;
};
