#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/List.h"

class ParticleSystem;

/// Removes an effect when its last particle is gone, or when its time is up.
class Component_ParticleAutoKill : public Component {
public:
    void Start() override;
    void Update() override;
    static void Describe(Fields<Component_ParticleAutoKill>& fields);

private:
    bool m_useTimeout = false;
    float m_timeToLive = 10;  // seconds
    bool m_RemoveImmediatelyInUI = false;
    List<Ref<ParticleSystem>> m_particleSystems;
};
