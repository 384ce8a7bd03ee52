#include "creatures/ProjectileDefinition.h"

#include <memory>

#include "core/app/Faults.h"
#include "data/RowReader.h"

namespace {
struct Loaded {
    UberDictionary<std::string, std::shared_ptr<ProjectileDefinition>> Definitions{"Definitions",
                                                                                   "ProjectileDefinition.cs"};
    bool isLoaded = false;
};
}  // namespace

void ProjectileDefinition::LoadProjectileDefinitions() {
    Loaded& loaded = Static<Loaded>();
    if (std::exchange(loaded.isLoaded, true)) return;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kProjectiles)) {
        if (!row["Projectile ID"].HasValue()) continue;
        auto kind = std::make_shared<ProjectileDefinition>(ReadRow<ProjectileDefinition>(row));
        if (kind->BulletsPerShot < 1) kind->BulletsPerShot = 1;
        if (kind->HasMultishot() && kind->MultishotDelay <= 0)
            ReportFault(
                "Projectile Definition has multiple bullets per shot, but no multishot delay is defined: " +
                kind->ID);
        loaded.Definitions.Set(kind->ID, kind);
    }
}

Ptr<const ProjectileDefinition> ProjectileDefinition::TryGetDef(const std::string& id) {
    if (id.empty()) return nullptr;
    if (const auto* known = Static<Loaded>().Definitions.TryGetValue(id)) return known->get();
    ReportFault("Could not find projectile definition with ID: " + id);
    return nullptr;
}

void ProjectileDefinition::Describe(Fields<ProjectileDefinition>& fields) {
    using P = ProjectileDefinition;
    fields.Add("Projectile ID", &P::ID).Add("Prefab", &P::PrefabName).Add("Move Speed", &P::MoveSpeed);
    fields.Add("Reload Seconds", &P::SecondsToReload).Add("Damage per Hit", &P::DamagePerHit);
    fields.Add("Hit Effect Prefab", &P::HitParticleEffectPrefabName);
    fields.Add("Seconds to Fire", &P::SecondsToFire)
        .Add("Seconds to Fire Deviation", &P::SecondsToFireDeviation);
    fields.Add("Bullets per Shot", &P::BulletsPerShot).Add("Multishot Delay", &P::MultishotDelay);
    fields.Add("SFX - Chamber", &P::SFX_Chamber).Add("SFX - Loop", &P::SFX_InChamberLoop);
    fields.Add("SFX - Shoot", &P::SFX_Shoot).Add("SFX - Hit", &P::SFX_HitTarget);
}
