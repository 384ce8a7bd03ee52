#pragma once
#include "engine/core/Component.h"
#include "engine/core/Waits.h"
#include "foundation/Ranges.h"

/// Strolls from one place to the next, and rests in between.
class ZoWanderer : public Component {
public:
    /// Units and seconds.
    void StartWandering(float speed, RangeF idleTimeRange, Callback<Vector2()> getDestination);
    void StopWandering() { m_way.Cancel(); }

private:
    Task<> Wander(CancelToken token);
    Task<> Walk(Vector2 goal, CancelToken token);

    float m_speed = 0;
    RangeF m_idleTimeRange;
    Callback<Vector2()> m_getDestination;
    CancelSource m_way;
};
