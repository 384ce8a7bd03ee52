#include "fx/motion/GyroscopeEffect_TransformMovement.h"

#include "engine/core/Time.h"
#include "engine/platform/MotionSensors.h"

void GyroscopeEffect_TransformMovement::Describe(Fields<GyroscopeEffect_TransformMovement>& fields) {
    fields.Add<&GyroscopeEffect_TransformMovement::m_xMovementPerDegreeRotation>()
        .Add<&GyroscopeEffect_TransformMovement::m_yMovementPerDegreeRotation>()
        .Add<&GyroscopeEffect_TransformMovement::m_rotateAroundZWithYaw>();
}

void GyroscopeEffect_TransformMovement::Awake() {
    if (!MotionSensors::Get().hasGyroscope) SetEnabled(false);
}
void GyroscopeEffect_TransformMovement::OnEnable() {
    GetNode()->SetLocalPosition({});
    MotionSensors::Get().isGyroscopeOn = true;
}
void GyroscopeEffect_TransformMovement::OnDisable() {
    MotionSensors::Get().isGyroscopeOn = false;
}

void GyroscopeEffect_TransformMovement::Update() {
    const MotionSensors& sensors = MotionSensors::Get();
    float step = Time::Delta();
    GetNode()->SetLocalPosition(GetNode()->LocalPosition() +
                                Vector3(sensors.RollRate() * step * m_xMovementPerDegreeRotation,
                                        sensors.PitchRate() * step * m_yMovementPerDegreeRotation));
    if (m_rotateAroundZWithYaw)
        GetNode()->SetLocalRotation(GetNode()->LocalRotation() *
                                    Quaternion::FromAngles({0, 0, -sensors.YawRate() * step}));
}
