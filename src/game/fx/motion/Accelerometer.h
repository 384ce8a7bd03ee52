#pragma once
#include <deque>

#include "foundation/Singleton.h"
#include "foundation/Timer.h"

/// How far the player has tilted the device since the camera stopped: each stop counts as level.
class Accelerometer : public Singleton<Accelerometer> {
public:
    void Awake() override;
    void Update() override;

    Vector3 Current;
    // At the start of the scene, and the tilt since. Given; nothing in the game reads it.
    Vector3 RestPoint, RestDelta;
    Vector3 CameraRestPoint, CameraRestDelta;  // the same since the camera last stopped
    Vector3 CameraRestDeltaSmoothed;
    bool CameraConsideredStill() const;

private:
    Vector3 m_cameraPosition{0, 0, -10};
    int m_framesSinceCameraMovement = 0;
    Timer m_cameraStoppedTimer{0.5f};
    bool m_cameraRestPointUpdatedYetOnStop = false;
    std::deque<Vector3> m_cameraRestDeltaHistory;  // oldest first
};
