#include "fx/motion/GameObjectTouchScale.h"

#include <algorithm>

#include "engine/core/Time.h"

namespace {
constexpr int k_framesUntilItShrinks = 3;
}

void GameObjectTouchScale::Describe(Fields<GameObjectTouchScale>& fields) {
    fields.Add<&GameObjectTouchScale::maxScaleAddPressed>().Add<&GameObjectTouchScale::maxScaleAddHovered>();
}

void GameObjectTouchScale::Grow(float limit) {
    SetEnabled(true);
    float step = scalePerSecond * Time::Delta();
    Vector3 now = GetNode()->LocalScale(), rest = m_originalScale;
    GetNode()->SetLocalScale({std::min(now.x + step, rest.x + limit), std::min(now.y + step, rest.y + limit),
                              std::min(now.z + step, rest.z + limit)});
    m_framesWithNoIncrease = 0;
}

void GameObjectTouchScale::Update() {
    if (m_framesWithNoIncrease++ < k_framesUntilItShrinks) return;
    float step = scalePerSecond * Time::Delta();
    Vector3 now = GetNode()->LocalScale(), rest = m_originalScale;
    now = {std::max(now.x - step, rest.x), std::max(now.y - step, rest.y), std::max(now.z - step, rest.z)};
    GetNode()->SetLocalScale(now);
    if (now == rest) SetEnabled(false);
}
