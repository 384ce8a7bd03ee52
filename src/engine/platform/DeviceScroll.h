#pragma once
#include <algorithm>
#include <optional>

#include "engine/input/Input.h"

/// How far a long view has been scrolled, by fingers and the wheel.
class DeviceScroll {
public:
    float Position() const { return m_position; }
    /// Call it once per frame, with the length that doesn't fit.
    void Update(float hidden) {
        constexpr float k_wheelStep = 600;
        m_hidden = std::max(hidden, 0.f);
        MoveTo(m_position - Input::Axis("MouseScrollWheel") * k_wheelStep);
    }
    void Follow(Vector2 start, Vector2 now, bool isOver) {
        if (!m_held) m_held = m_position;
        MoveTo(*m_held + now.y - start.y);
        if (isOver) m_held.reset();
    }

private:
    void MoveTo(float position) { m_position = Clamp(position, 0.f, m_hidden); }

    float m_position = 0, m_hidden = 0;
    std::optional<float> m_held;  // its position when the touch began
};
