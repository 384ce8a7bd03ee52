#include "fx/particles/Component_ParticleStopDeath.h"

#include "engine/drawing/ParticleSystem.h"
#include "objects/merge/DrawnObject.h"

void Component_ParticleStopDeath::Start() {
    Ref<Node> top = GetNode();
    while (top->Parent()) top = top->Parent();
    owner = top->GetComponentInChildren<DrawnObject>(true);
}
void Component_ParticleStopDeath::Update() {
    if (m_stopped || (owner && !owner->IsDying())) return;
    m_stopped = true;
    if (auto particles = GetComponent<ParticleSystem>()) particles->Stop();
}
