#pragma once
#include <deque>

#include "foundation/Singleton.h"
#include "foundation/Timer.h"

/// Tells how the player tilts the device since the camera came to rest: each rest begins level.
class Accelerometer : public Singleton<Accelerometer> {
public:
    void Awake() override;
    void Update() override;

    Vector3 Current;
    // When the scene began, and the tilt since. Given; nothing in the game reads it.
    Vector3 RestPoint, RestDelta;
    Vector3 CameraRestPoint, CameraRestDelta;  // the same for the camera's present rest
    Vector3 CameraRestDeltaSmoothed;
    bool CameraConsideredStill() const;

private:
    Vector3 m_cameraPosition{0, 0, -10};
    int m_framesSinceCameraMovement = 0;
    Timer m_cameraStoppedTimer{0.5f};
    bool m_cameraRestPointUpdatedYetOnStop = false;
    std::deque<Vector3> m_cameraRestDeltaHistory;  // the oldest first
};
