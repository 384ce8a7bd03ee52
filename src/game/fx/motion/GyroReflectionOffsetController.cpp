#include "fx/motion/GyroReflectionOffsetController.h"

#include "engine/core/Time.h"
#include "engine/platform/MotionSensors.h"
#include "engine/ui/UiSprite.h"

namespace {
constexpr float k_texturePerDegree = 0.02f;
}

void GyroReflectionOffsetController::Describe(Fields<GyroReflectionOffsetController>& fields) {
    fields.Add<&GyroReflectionOffsetController::m_xMovementPerDegreeRotation>()
        .Add<&GyroReflectionOffsetController::m_yMovementPerDegreeRotation>();
}

void GyroReflectionOffsetController::Start() {
    if (MotionSensors::Get().hasGyroscope)
        EnableGyroscope();
    else
        SetEnabled(false);
}
void GyroReflectionOffsetController::EnableGyroscope() {
    MotionSensors::Get().isGyroscopeOn = true;
}
void GyroReflectionOffsetController::DisableGyroscope() {
    MotionSensors::Get().isGyroscopeOn = false;
}

void GyroReflectionOffsetController::InitTextures(const List<Ref<Node>>& frameObjects) {
    gyroTextures.Clear();
    for (Ref<Node> part : frameObjects) gyroTextures.Add(part->GetComponent<UiPicture>());
}

void GyroReflectionOffsetController::Update() {
    const MotionSensors& sensors = MotionSensors::Get();
    if (!sensors.isGyroscopeOn) return;
    float step = Time::Delta() * k_texturePerDegree;
    for (const Ref<UiPicture>& picture : gyroTextures.Items()) {
        if (!picture || !picture->IsOn()) continue;
        Rect area = picture->Area();
        area.x -= sensors.RollRate() * step * m_xMovementPerDegreeRotation;
        area.y += sensors.PitchRate() * step * m_yMovementPerDegreeRotation;  // this is measured from the top
        picture->SetArea(area);
    }
}
