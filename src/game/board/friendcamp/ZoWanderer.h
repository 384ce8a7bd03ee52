#pragma once
#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "foundation/Ranges.h"

/// Strolls from one place to the next, and rests in between.
class ZoWanderer : public Component {
public:
    /// Units and seconds.
    void StartWandering(float speed, RangeF idleTimeRange, Callback<Vector2()> getDestination);
    void StopWandering() { StopAllRoutines(); }

private:
    Routine Wander();
    Routine Walk(Vector2 goal);

    float m_speed = 0;
    RangeF m_idleTimeRange;
    Callback<Vector2()> m_getDestination;
};
