#include "board/friendcamp/ZoWanderer.h"

#include "engine/core/Time.h"

void ZoWanderer::StartWandering(float speed, RangeF idleTimeRange, Callback<Vector2()> getDestination) {
    m_speed = speed;
    m_idleTimeRange = idleTimeRange;
    m_getDestination = std::move(getDestination);
    StopWandering();  // only one walk at a time
    m_way = CancelSource({GetDestroyToken()});
    Wander(m_way.GetToken()).Forget();
}

Task<> ZoWanderer::Wander(CancelToken token) {
    while (true) {
        co_await Delay(m_idleTimeRange.Random(), token);
        co_await Walk(m_getDestination(), token);
    }
}

Task<> ZoWanderer::Walk(Vector2 goal, CancelToken token) {
    auto move = [this](Vector2 place) { GetNode()->SetPosition({place, place.y}); };
    while (true) {
        Vector2 place = GetNode()->Position(), way = goal - place;
        float step = m_speed * Time::Delta();
        if (way.Length() <= step) break;
        move(place + way.Normalized() * step);
        co_await NextFrame(token);
    }
    move(goal);
}
