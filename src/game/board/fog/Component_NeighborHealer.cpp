#include "board/fog/Component_NeighborHealer.h"

#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "objects/merge/DrawnObject.h"
#include "sound/AudioManager.h"

using Is = NeighborHealStateID;

namespace {
constexpr float k_secondsFromPulseToHeal = 0.75f;
}  // namespace

void Component_NeighborHealer::Start() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (!m_drawnObject) ReportFault("Component_NeighborHealer couldn't find DrawnObject.");
    if (!m_drawnObject || m_drawnObject->IsIcon) Destroy(Ref<Component>(this));
}

bool Component_NeighborHealer::IsSelfHealed() const {
    return !m_drawnObject->Dead();
}

void Component_NeighborHealer::Update() {
    if (!m_drawnObject || Game::IsSimulationPaused() || m_drawnObject->IsDying()) return;
    if (!m_initialized) {
        m_initialized = true;
        if (IsSelfHealed() && m_state == Is::NotStarted) m_state = Is::CountDownBeforeVFX;
    }
    switch (m_state) {
        case Is::NotStarted:
        case Is::Done: return;
        case Is::CountDownBeforeVFX:
            m_delayTimer.Update(Time::Delta());
            if (m_delayTimer.Done()) m_state = Is::PlayVFX;
            return;
        case Is::PlayVFX:
            Globals::CreateFromPrefabAt("ParticleRoot_NeighborHealPulse", m_drawnObject->m_root->Position());
            AudioManager::PlayAt("SFX_ActivateNeighborHealerWoosh", m_drawnObject->GetNode());
            m_delayTimer = Timer(k_secondsFromPulseToHeal);
            m_state = Is::CountDownToHeal;
            return;
        case Is::CountDownToHeal:
            m_delayTimer.Update(Time::Delta());
            if (m_delayTimer.Done()) HealNeighbors();
    }
}

void Component_NeighborHealer::HealNeighbors() {
    m_state = Is::Done;
    Ref<Cell> cell = m_drawnObject->Footprint() ? m_drawnObject->Footprint().Anchor() : nullptr;
    m_drawnObject->TrySetToSetToDying(DeathReasonID::PurposeFulfilled);
    if (cell && cell->TryInfiniteHealNeighbors())
        AudioManager::PlayAt("SFX_ActivateNeighborHealer", m_drawnObject->GetNode());
}

void Component_NeighborHealer::Tapped() {
    if (m_state == Is::NotStarted || m_state == Is::CountDownBeforeVFX) m_state = Is::PlayVFX;
}

void Component_NeighborHealer::NeighborWasHealed() {
    if (!m_drawnObject || m_drawnObject->IsDying() || IsSelfHealed()) return;
    HealSelf();
    if (m_state == Is::NotStarted) m_state = Is::CountDownBeforeVFX;
}

void Component_NeighborHealer::HealSelf() {
    const MetaCell& footprint = m_drawnObject->Footprint();
    if (!footprint)
        ReportFault("Neighbor Healer had a null meta cell. " + m_drawnObject->ToString());
    else if (footprint.Area() != 1)
        ReportFault("Neighbor Healer had a meta cell with area not 1. This case is not handled yet. " +
                    m_drawnObject->ToString() + ", " + footprint.ToString());
    else
        footprint.Anchor()->TryInstantHeal();
}
