#include "board/friendcamp/ZoWanderer.h"

#include "engine/core/Time.h"

void ZoWanderer::StartWandering(float speed, RangeF idleTimeRange, Callback<Vector2()> getDestination) {
    m_speed = speed;
    m_idleTimeRange = idleTimeRange;
    m_getDestination = std::move(getDestination);
    StopWandering();  // one way at a time
    StartRoutine(Wander());
}

Routine ZoWanderer::Wander() {
    while (true) {
        co_yield Seconds{m_idleTimeRange.Random()};
        co_yield Walk(m_getDestination());
    }
}

Routine ZoWanderer::Walk(Vector2 goal) {
    auto move = [this](Vector2 place) { GetNode()->SetPosition({place, place.y}); };
    while (true) {
        Vector2 place = GetNode()->Position(), way = goal - place;
        float step = m_speed * Time::Delta();
        if (way.Length() <= step) break;
        move(place + way.Normalized() * step);
        co_yield NextStep{};
    }
    move(goal);
}
