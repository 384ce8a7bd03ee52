#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "foundation/Timer.h"

class DrawnObject;
struct ProjectileDefinition;

ENUM(ProjectileLauncherStateID, Off, Reloading, RoundChambered)

/// Shoots for its owner, from a child node: while there are targets, it readies a shot, fires it at
/// one of them, and reloads.
class Component_ProjectileLauncher : public Component {
public:
    void Init(Ref<DrawnObject> owner);
    void StartShootingAt(Ref<DrawnObject> target);
    void StopShootingAt(Ref<DrawnObject> target);
    void StopShooting();
    bool HasTargets() const { return !m_targets.IsEmpty(); }

    void Update() override;

private:
    void ChamberShot();
    void Fire();
    void TurnOffWithoutTargets();

    Ptr<const ProjectileDefinition> m_projectileDef;
    Ref<DrawnObject> m_owner;
    ProjectileLauncherStateID m_state = ProjectileLauncherStateID::Off;
    List<Ref<DrawnObject>> m_targets;
    Timer m_shotTimer, m_multiBulletTimer, m_reloadTimer;
    int m_rapidFireBulletsLeft = 1;
    bool m_inMiddleOfMultiShot = false;
    Ref<DrawnObject> m_chamberedShot;
};

/// Flies to its target, hurts it, and disappears.
class Component_Projectile : public Component {
public:
    void Init(Ptr<const ProjectileDefinition> definition) { m_projectileDef = definition; }
    /// Call it while it waits in the launcher.
    void Chambered();
    void ShootAt(Ref<DrawnObject> target);
    void Update() override;

private:
    void Hit();

    Ptr<const ProjectileDefinition> m_projectileDef;
    Ref<DrawnObject> m_target;
    bool m_targetSet = false;
    Timer m_maxLifetime{60};
    int m_chamberLoopID = -1;
};
