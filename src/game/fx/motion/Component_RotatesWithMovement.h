#pragma once
#include "fx/motion/ZoRotator.h"

class DrawnObject;

/// Makes an object on the board face the way it moves, or another object. It only turns
/// when it is free to move.
class Component_RotatesWithMovement : public ZoRotator {
public:
    void Start() override;
    void FlipIfNeeded() override;

    Ref<DrawnObject> FlipTarget;

protected:
    Vector3 Place() const override;
    void Turn(Quaternion rotation) override;

private:
    Ref<DrawnObject> m_drawnObject;
};
