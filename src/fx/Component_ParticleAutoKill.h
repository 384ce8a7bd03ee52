#pragma once
#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/ParticleSystem.h"

/// Takes an effect away when its last particle is gone, or when its time is up.
class Component_ParticleAutoKill : public Component {
public:
    void Update() override {
        m_timeToLive -= Time::Delta();
        auto systems = GetComponentsInChildren<ParticleSystem>(true);
        bool isOver =
            std::ranges::none_of(systems.Items(), [](const auto& system) { return system->IsAlive(); });
        if (isOver || (m_useTimeout && m_timeToLive < 0)) Destroy(GetNode());
    }
    static void Describe(Fields<Component_ParticleAutoKill>& fields) {
        fields.Add("m_useTimeout", &Component_ParticleAutoKill::m_useTimeout)
            .Add("m_timeToLive", &Component_ParticleAutoKill::m_timeToLive);
    }

private:
    bool m_useTimeout = false;
    float m_timeToLive = 10;  // seconds
};
