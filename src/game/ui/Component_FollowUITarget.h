#pragma once
#include "engine/core/Component.h"

/// Keeps an effect over a part of the interface, as long as that part exists.
class Component_FollowUITarget : public Component {
public:
    void Init(Ref<Node> uiTarget) { m_uiTarget = uiTarget; }
    void LateUpdate() override {
        if (!m_uiTarget) return;
        Vector3 place = m_uiTarget->Position();
        GetNode()->SetPosition({place.x, place.y, GetNode()->Position().z});
    }

private:
    Ref<Node> m_uiTarget;
};
