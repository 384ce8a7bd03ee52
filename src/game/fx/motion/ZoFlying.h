#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/motion/Tweens.h"
#include "foundation/Ranges.h"

/// Makes a flying thing bob up and down while enabled. When stopped, it comes down first.
class ZoFlying : public Component {
public:
    void Init(float displacementY, float animationDuration, RangeF animationDelayRange);
    void Start() override { StartFlying(); }
    void StartFlying();
    void StopFlying();
    static void Describe(Fields<ZoFlying>& fields);

private:
    Task<> FlyingLoop();
    void LegEnded();

    float displacementY = 0, animationDuration = 0;  // per leg
    RangeF animationDelayRange;
    TweenHandle m_bob;
    bool m_isUp = false;
};
