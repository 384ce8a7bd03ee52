#include "engine/motion/TweenedNode.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace {
// Exactly equal: `==` also accepts close values.
bool IsSame(Vector3 a, Vector3 b) {
    return a.x == b.x && a.y == b.y && a.z == b.z;
}
bool IsSame(Quaternion a, Quaternion b) {
    return a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w;
}

Quaternion AboutZ(float degrees) {
    float half = degrees * std::numbers::pi_v<float> / 360;
    return {0, 0, std::sin(half), std::cos(half)};
}
}  // namespace

TweenedNode::Value& TweenedNode::Read(Property property) {
    auto& [wasKnown, value, written] = m_known[property];
    bool isKnown = std::exchange(wasKnown, true);
    if (property == Angle) {
        Quaternion now = node->LocalRotation();
        if (isKnown && IsSame(now, m_writtenRotation)) return value;
        float angle = now.IsNone() ? 0 : now.Angles().z;
        m_tilt = now * AboutZ(-angle);
        value.rest = {0, 0, angle};
        m_writtenRotation = now;
        return value;
    }
    Vector3 now = property == Position ? node->LocalPosition() : node->LocalScale();
    if (isKnown && IsSame(now, written)) return value;
    if (property == Position && value.swinging > 0)
        value.rest += now - written;
    else
        value.rest = now;
    written = now;
    return value;
}

void TweenedNode::Write(Property property) {
    auto& [isKnown, value, written] = m_known[property];
    if (property == Angle) {
        m_writtenRotation = m_tilt * AboutZ(value.rest.z + value.swing.z);
        node->SetLocalRotation(m_writtenRotation);
        return;
    }
    written = value.rest + value.swing;
    if (property == Position)
        node->SetLocalPosition(written);
    else
        node->SetLocalScale(written);
}

void TweenedNode::Settle(Property property, Vector3 part) {
    Value& value = m_known[property].value;
    value.rest += part;
    value.swing = --value.swinging > 0 ? value.swing - part : Vector3();
}
