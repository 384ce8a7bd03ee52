#pragma once
#include "fx/ZoRotator.h"

class DrawnObject;

/// The same for an object of the board, which may also face another one. It turns only where it is free to
/// move.
class Component_RotatesWithMovement : public ZoRotator {
public:
    void Start() override;
    void FlipIfNeeded() override;

    Ref<DrawnObject> FlipTarget;

protected:
    Vector3 Place() const override;

private:
    Ref<DrawnObject> m_drawnObject;
};
