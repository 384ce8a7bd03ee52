#include "fx/motion/Accelerometer.h"

#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/platform/MotionSensors.h"

namespace {
constexpr int k_framesOfRest = 3;
constexpr size_t k_smoothed = 10;
}  // namespace

void Accelerometer::Awake() {
    Current = RestPoint = CameraRestPoint = MotionSensors::Get().acceleration;
}

bool Accelerometer::CameraConsideredStill() const {
    return !m_cameraStoppedTimer.Going() && m_framesSinceCameraMovement >= k_framesOfRest;
}

void Accelerometer::Update() {
    Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    Current = MotionSensors::Get().acceleration;
    RestDelta = Current - RestPoint;

    Vector3 place = camera->GetNode()->Position();
    if (place.x != m_cameraPosition.x || place.y != m_cameraPosition.y) {
        m_framesSinceCameraMovement = 0;
        m_cameraStoppedTimer.Reset();
        m_cameraRestPointUpdatedYetOnStop = false;
    } else {
        ++m_framesSinceCameraMovement;
        m_cameraStoppedTimer.Update(Time::Delta());
    }
    m_cameraPosition = place;

    if (!m_cameraRestPointUpdatedYetOnStop && CameraConsideredStill()) {
        CameraRestPoint = Current;
        m_cameraRestPointUpdatedYetOnStop = true;
        m_cameraRestDeltaHistory.clear();
    }
    CameraRestDelta = Current - CameraRestPoint;
    m_cameraRestDeltaHistory.push_back(CameraRestDelta);
    if (m_cameraRestDeltaHistory.size() > k_smoothed) m_cameraRestDeltaHistory.pop_front();
    Vector3 sum;
    for (const Vector3& delta : m_cameraRestDeltaHistory) sum += delta;
    CameraRestDeltaSmoothed = sum / float(m_cameraRestDeltaHistory.size());
}
