#include "loot/EggNestChestMap.h"

#include <algorithm>
#include <array>

#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "foundation/UberDictionary.h"
#include "level/Level.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
struct Loaded {
    UberDictionary<std::string, EggNestChestSet> Map{"Map", "EggNestChestMap.cs"};
};
Ptr<MatchObjectDefinition> Find(const std::string& egg, ObjectName EggNestChestSet::*member) {
    const EggNestChestSet* set = Static<Loaded>().Map.TryGetValue(egg);
    return set && !(set->*member).empty() ? MatchObjectDefinition::Find(set->*member) : nullptr;
}
}  // namespace

void EggNestChestSet::Describe(Fields<EggNestChestSet>& fields) {
    using S = EggNestChestSet;
    fields.Require("Egg", &S::EggPrefabName).Require("Nest", &S::NestPrefabName);
    fields.Require("Chest", &S::EggChestPrefabName).Require("Vault", &S::NestVaultPrefabName);
}

void EggNestChestMap::Load() {
    auto& map = Static<Loaded>().Map;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kEggNestMap))
        if (row["Egg"].HasValue()) map.Set(std::string(row["Egg"].View()), ReadRow<EggNestChestSet>(row));
}
Ptr<MatchObjectDefinition> EggNestChestMap::TryGetChestDefinition(const std::string& egg) {
    return Find(egg, &EggNestChestSet::EggChestPrefabName);
}
Ptr<MatchObjectDefinition> EggNestChestMap::TryGetVaultDefinition(const std::string& egg) {
    return Find(egg, &EggNestChestSet::NestVaultPrefabName);
}

float PurpleStarManager::Chance(int variant, int energyCost) {
    constexpr float dragonStar = 0.05f, flat[]{0.01f, 0.025f, 0.1f};
    constexpr float byEnergy[][7]{{0.007f, 0.014f, 0.021f, 0.028f, 0.035f, 0.042f, 0.05f},
                                  {0.014f, 0.028f, 0.0425f, 0.056f, 0.07f, 0.085f, 0.1f},
                                  {0.03f, 0.06f, 0.09f, 0.12f, 0.15f, 0.18f, 0.21f}};
    if (variant >= 1 && variant <= 3) return flat[variant - 1];
    if (variant >= 4 && variant <= 6) return byEnergy[variant - 4][std::clamp(energyCost - 1, 0, 6)];
    return dragonStar;
}
bool PurpleStarManager::CanCreatePurpleStar() {
    if (!Game::CanMakePurchase() || Game::InAnEventArea() || Game::InAChallengeArea()) return false;
    return Globals::Chance(
        Chance(FablecrestAppConfig::PURPLE_STARS_AB_TEST(), Game::S().CurrentLevel->Data.EnergyCost()));
}
