#pragma once
#include <deque>

#include "engine/core/Component.h"
#include "foundation/Timer.h"

class DrawnObject;

/// Lets an object glide on after the finger releases it.
class Component_DragMomentum : public Component {
public:
    void Start() override;
    void Update() override;
    void OnDrag(Vector2 displacement);
    void DragReleased();

private:
    bool ForgetIfItWaited();
    void Displace(Vector2 way);

    static constexpr size_t k_dragDisplacementHistorySize = 3;
    static constexpr float k_residualVelocityDieoff = 0.9f, k_residualVelocityMagnitudeTolerance = 0.0025f;

    Timer m_residualDragTime{2};
    std::deque<Vector2> m_dragDisplacementHistory;
    int m_lastFrame = 0;         // the last frame of a drag; 0 before the first
    Vector2 m_residualVelocity;  // per frame
    Ref<DrawnObject> m_drawnObject;
};
