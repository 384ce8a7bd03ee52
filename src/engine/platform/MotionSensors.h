#pragma once
#include <optional>

#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"

/// How the device is being held and turned. On a desktop the pointer simulates this: it tilts the window
/// towards itself. In headless runs everything stays still. The command "tilt" overrides both.
struct MotionSensors {
    Vector3 acceleration{0, -1, 0};  // towards the bottom of the screen, in units of gravity

    bool hasGyroscope = false;
    bool isGyroscopeOn = false;  // one switch for all users of it
    Vector3 rotationRate;        // radians per second
    Quaternion attitude;

    // Rotation in degrees per second: around the screen's width, its height, and the axis towards the viewer.
    float PitchRate() const { return rotationRate.x * k_degreesPerRadian; }
    float RollRate() const { return -rotationRate.y * k_degreesPerRadian; }
    float YawRate() const { return rotationRate.z * k_degreesPerRadian; }
    Vector3 GyroAngles() const { return attitude.Angles(); }  // degrees, each 0 to 360

    /// From the next frame on, simulates this tilt: to the right and upwards, in units of gravity.
    void Tilt(Vector2 tilt) { m_tilt = tilt; }
    /// Call it once per frame, before the values are used.
    void Read();

    static MotionSensors& Get() { return Static<MotionSensors>(); }

private:
    static constexpr float k_degreesPerRadian = 57.29578f;

    std::optional<Vector2> m_tilt;  // none until `Tilt` is called
    Vector2 m_tiltBefore;
};
