#include "fx/particles/Component_ParticleAutoKill.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/ui/UiPanel.h"

void Component_ParticleAutoKill::Describe(Fields<Component_ParticleAutoKill>& fields) {
    using C = Component_ParticleAutoKill;
    fields.Add<&C::m_useTimeout>().Add<&C::m_timeToLive>().Add<&C::m_RemoveImmediatelyInUI>();
}

void Component_ParticleAutoKill::Start() {
    if (m_RemoveImmediatelyInUI && GetComponentInParent<UiPanel>()) return Destroy(GetNode());
    m_particleSystems = GetComponentsInChildren<ParticleSystem>(true);
    if (m_particleSystems.IsEmpty())
        ReportFault(
            "Component_ParticleAutoKill tried to get the ParticleSystem components on this object, but "
            "couldn't find any.");
}

void Component_ParticleAutoKill::Update() {
    bool isAlive = std::ranges::any_of(m_particleSystems.Items(), [](const Ref<ParticleSystem>& system) {
        return system && system->IsAlive();
    });
    if (!isAlive || (m_useTimeout && m_timeToLive < 0)) return Destroy(GetNode());
    m_timeToLive -= Time::Delta();
}
