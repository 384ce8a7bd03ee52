#include "fx/motion/ZoRotator.h"

#include "engine/core/Time.h"

void ZoRotator::Start() {
    m_previousPosition = GetNode()->Position();
    m_unflippedAngles = GetNode()->LocalAngles();
    m_angle = m_unflippedAngles.y;
}

void ZoRotator::LateUpdate() {
    if (Enabled) FlipIfNeeded();
    if (InTheMiddleOfAFlip()) ContinueFlip();
    m_previousPosition = Place();
}

void ZoRotator::FlipIfNeeded() {
    Face(Place().x - m_previousPosition.x);
}

void ZoRotator::Face(float way) {
    if (way > 0 && m_facing != FacingDirectionID::Right) m_facing = FacingDirectionID::FlippingRight;
    if (way < 0 && m_facing != FacingDirectionID::Left) m_facing = FacingDirectionID::FlippingLeft;
}

void ZoRotator::ContinueFlip() {
    float step = k_degreesPerSecond * Time::Delta();
    m_angle = Clamp(m_angle + (m_facing == FacingDirectionID::FlippingRight ? step : -step), 0.f, 180.f);
    if (m_angle == 0) m_facing = FacingDirectionID::Left;
    if (m_angle == 180) m_facing = FacingDirectionID::Right;
    Turn(Quaternion::FromAngles({m_unflippedAngles.x, m_angle, m_unflippedAngles.z}));
}
