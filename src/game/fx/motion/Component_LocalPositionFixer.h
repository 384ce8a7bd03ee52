#pragma once
#include "engine/core/Component.h"
#include "foundation/Ranges.h"

class Component_BaseAnimTween;
class DrawnObject;

/// Brings back an object that another motion left outside the range of its idle bob.
class Component_LocalPositionFixer : public Component {
public:
    void Start() override;
    void Update() override;

private:
    static constexpr int k_frameDelay = 5;  // until the object is in place

    Ref<DrawnObject> m_owner;
    Ref<Component_BaseAnimTween> m_baseTween;
    Ref<Node> m_localPositionAnimTarget;
    int m_frameDelay = k_frameDelay;
    UberBounds m_allowedTweenMovementBounds;
};
