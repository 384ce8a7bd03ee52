#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Ptr.h"
#include "foundation/Ranges.h"
#include "foundation/UberDictionary.h"

/// What dragons and zomblins shoot: a row of the table "Data_Projectiles".
struct ProjectileDefinition {
    std::string ID;
    TemplateName PrefabName, HitParticleEffectPrefabName;
    float MoveSpeed = 0, SecondsToReload = 0, DamagePerHit = 0;
    float SecondsToFire = 0, SecondsToFireDeviation = 0;
    int BulletsPerShot = 1;
    float MultishotDelay = 0;
    SoundName SFX_Chamber, SFX_InChamberLoop, SFX_Shoot, SFX_HitTarget;  // clips or bundles

    bool HasMultishot() const { return BulletsPerShot > 1; }
    RangeF SecondsToFireRange() const {
        return {SecondsToFire - SecondsToFireDeviation, SecondsToFire + SecondsToFireDeviation};
    }
    static void LoadProjectileDefinitions();
    /// None for an empty id, and (reported) for an unknown one.
    static Ptr<const ProjectileDefinition> TryGetDef(const std::string& id);
    static void Describe(Fields<ProjectileDefinition>& fields);
};
