#pragma once
#include "engine/core/Component.h"

ENUM(FacingDirectionID, Left, FlippingLeft, FlippingRight, Right)

/// Turns a sprite around its vertical axis, so that it faces the way it moves. It is drawn facing left.
class ZoRotator : public Component {
public:
    static constexpr float k_degreesPerSecond = 900;

    void Start() override;
    void LateUpdate() override;
    virtual void FlipIfNeeded();
    bool InTheMiddleOfAFlip() const {
        return m_facing == FacingDirectionID::FlippingLeft || m_facing == FacingDirectionID::FlippingRight;
    }

    bool Enabled = true;  // whether it follows its movement
    FacingDirectionID m_facing = FacingDirectionID::Left;

protected:
    /// The position whose movement it follows.
    virtual Vector3 Place() const { return GetNode()->Position(); }
    /// Positive means to the right.
    void Face(float way);
    virtual void Turn(Quaternion rotation) { GetNode()->SetLocalRotation(rotation); }

    Vector3 m_previousPosition;

private:
    void ContinueFlip();

    Vector3 m_unflippedAngles;
    float m_angle = 0;  // 0 to the left, 180 to the right
};
