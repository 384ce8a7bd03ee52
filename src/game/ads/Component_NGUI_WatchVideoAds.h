#pragma once
#include "engine/core/Component.h"
#include "engine/core/Node.h"

/// A button in the interface that stays next to something on the board.
class Component_NGUI_WatchVideoAds : public Component {
public:
    void SetTarget(Vector3 offset, Ref<Node> target) {
        m_offset = offset;
        m_target = target;
    }
    void LateUpdate() override {
        constexpr float k_scale = 0.006f;
        if (!m_target) return;
        GetNode()->SetPosition(m_target->Position() + m_offset);
        GetNode()->SetLocalScale({k_scale, k_scale, k_scale});
    }

private:
    Vector3 m_offset;
    Ref<Node> m_target;
};
