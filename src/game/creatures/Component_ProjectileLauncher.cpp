#include "creatures/Component_ProjectileLauncher.h"

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/ProjectileDefinition.h"
#include "engine/core/Time.h"
#include "fx/motion/Component_BurstToTarget.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "sound/AudioManager.h"

using Is = ProjectileLauncherStateID;

namespace {
void PlaySound(const std::string& sound, const Ref<Node>& place) {
    if (!sound.empty()) AudioManager::PlayAt(sound, place);
}
}  // namespace

// ---- The launcher ----

void Component_ProjectileLauncher::Init(Ref<DrawnObject> owner) {
    m_owner = owner;
    m_projectileDef = ProjectileDefinition::TryGetDef(owner->Definition->ProjectileDef_BasicAttack);
    if (!m_projectileDef) return;
    m_shotTimer = Timer(m_projectileDef->SecondsToFireRange());
    m_reloadTimer = Timer(m_projectileDef->SecondsToReload);
    m_multiBulletTimer = Timer(m_projectileDef->MultishotDelay);
    m_rapidFireBulletsLeft = m_projectileDef->BulletsPerShot;
    SetEnabled(false);  // until there is a target
}

void Component_ProjectileLauncher::StartShootingAt(Ref<DrawnObject> target) {
    if (m_targets.Contains(target))
        return ReportFault("Trying to target something that's already a target: " + target->ToString());
    m_targets.Add(target);
    SetEnabled(bool(m_projectileDef));
}
void Component_ProjectileLauncher::StopShootingAt(Ref<DrawnObject> target) {
    m_targets.Remove(target);
    TurnOffWithoutTargets();
}
void Component_ProjectileLauncher::StopShooting() {
    m_targets.Clear();
    TurnOffWithoutTargets();
}

void Component_ProjectileLauncher::TurnOffWithoutTargets() {
    m_targets.RemoveAll([](const Ref<DrawnObject>& each) { return !each; });
    if (HasTargets()) return;
    m_state = Is::Off;
    if (m_chamberedShot) m_chamberedShot->DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
    m_chamberedShot = nullptr;
    SetEnabled(false);
}

void Component_ProjectileLauncher::Update() {
    if (Game::IsSimulationPaused()) return;
    if (m_state == Is::Off) return HasTargets() ? ChamberShot() : SetEnabled(false);
    if (m_state == Is::Reloading) {
        m_reloadTimer.Update(Time::Delta());
        if (!m_reloadTimer.Done()) return;
        m_inMiddleOfMultiShot = false;
        m_rapidFireBulletsLeft = m_projectileDef->BulletsPerShot;
        return ChamberShot();
    }
    if (m_state != Is::RoundChambered)
        return ReportFault("Unhandled state in ProjectileLauncher: " + EnumText(m_state));
    Timer& timer = m_inMiddleOfMultiShot ? m_multiBulletTimer : m_shotTimer;
    timer.Update(Time::Delta());
    if (!timer.Done()) return;
    Fire();
    if (m_state == Is::Off) return;
    if (m_rapidFireBulletsLeft > 1) {
        --m_rapidFireBulletsLeft;
        m_inMiddleOfMultiShot = true;
        m_multiBulletTimer.Reset();
        if (!m_chamberedShot) ChamberShot();
    } else {
        m_state = Is::Reloading;
        m_reloadTimer.Reset();
        m_shotTimer.Reset();
    }
}

void Component_ProjectileLauncher::ChamberShot() {
    m_state = Is::RoundChambered;
    if (m_chamberedShot)  // its target disappeared before it was fired
        return ReportFault(
            "Trying to chamber a round in ProjectileLauncher when there was already one chambered.");
    Ref<DrawnObject> shot = DrawnObject::Create(m_projectileDef->PrefabName, CreateReason::BattleEffect);
    auto projectile = shot ? shot->GetComponent<Component_Projectile>() : nullptr;
    if (!projectile) {
        ReportFault("Projectile prefab needs a Component_Projectile component added to it: " +
                    m_projectileDef->PrefabName);
        if (shot) shot->DestroyDrawnObject_Immediate(DeathReasonID::Error);
        return StopShooting();
    }
    m_chamberedShot = shot;
    projectile->Init(m_projectileDef);
    shot->m_root->SetParent(GetNode());
    shot->m_root->SetLocalPosition({});
    projectile->Chambered();
}

void Component_ProjectileLauncher::Fire() {
    Ref<DrawnObject> target = Globals::RandomElement(m_targets);
    if (!target) return TurnOffWithoutTargets();
    Ref<DrawnObject> shot = std::exchange(m_chamberedShot, nullptr);
    if (!shot) return;
    shot->m_root->SetParent(nullptr);
    shot->GetComponent<Component_Projectile>()->ShootAt(target);
    ObjectAnim::PlayBeingFiredProjectile(m_owner, target);
}

// ---- What flies ----

void Component_Projectile::Chambered() {
    PlaySound(m_projectileDef->SFX_Chamber, GetNode());
    if (const std::string& loop = m_projectileDef->SFX_InChamberLoop; !loop.empty())
        m_chamberLoopID = AudioManager::LoopAt(loop, GetNode());
}

void Component_Projectile::ShootAt(Ref<DrawnObject> target) {
    m_target = target;
    m_targetSet = true;
    if (m_chamberLoopID >= 0) AudioManager::StopLoop(m_chamberLoopID);
    auto shot = GetComponent<DrawnObject>();
    shot->ForceUpdateZ = true;
    shot->AddComponent<Component_BurstToTarget>()->Init(target->GetNode(), shot->Position2D(),
                                                        {.BurstVelocityVariationMin = -0.2f,
                                                         .BurstVelocityVariationMax = 0.2f,
                                                         .Acceleration = 100,
                                                         .MaxSpeed = m_projectileDef->MoveSpeed});
    PlaySound(m_projectileDef->SFX_Shoot, target->GetNode());
}

void Component_Projectile::Update() {
    if (!m_targetSet || Game::IsSimulationPaused()) return;
    m_maxLifetime.Update(Time::Delta());
    auto flight = GetComponent<Component_BurstToTarget>();
    bool isLost = !m_target || m_target->IsDying() || m_maxLifetime.Done() || !flight;
    if (!isLost && !flight->ReachedTarget()) return;
    m_targetSet = false;
    if (!isLost) Hit();
    GetComponent<DrawnObject>()->DestroyDrawnObject(DeathReasonID::ReachedTarget);
}

void Component_Projectile::Hit() {
    if (!m_projectileDef->HitParticleEffectPrefabName.empty())
        Globals::CreateFromPrefabAt(m_projectileDef->HitParticleEffectPrefabName,
                                    m_target->DrawnObjectPosition());
    PlaySound(m_projectileDef->SFX_HitTarget, m_target->GetNode());
    ObjectAnim::PlayObjectHitByProjectile(m_target);
    m_target->DoDamage(m_projectileDef->DamagePerHit);
}
