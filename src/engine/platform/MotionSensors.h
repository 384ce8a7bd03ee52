#pragma once
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"

/// What the device feels of being held and turned. A computer stands still; where there are sensors, the
/// platform writes here once a frame.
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

    static MotionSensors& Get() { return Static<MotionSensors>(); }

private:
    static constexpr float k_degreesPerRadian = 57.29578f;
};
