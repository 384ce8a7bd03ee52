#include "level/GoalManager.h"

#include "core/game/Game.h"
#include "level/GameActionHandler.h"
#include "level/Goal.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"

namespace {
bool AsksForDragonPower(GameActionTypeID type) {
    using G = GameActionTypeID;
    switch (type) {
        case G::DragonPower:
        case G::DragonPowerPlus:
        case G::PremiumLand:
        case G::PremiumLand2:
        case G::PremiumLand3:
        case G::PremiumLand4:
        case G::PremiumLand5:
        case G::PremiumLand6:
        case G::PremiumLand7: return true;
        default: return false;
    }
}
}  // namespace

void GoalManager::DragonPowerChanged() {
    Shared<Level> level = Game::S().CurrentLevel;
    if (!level || level->m_state != LevelStateID::Playing) return;
    for (const auto& [group, goal] : level->FogGoals)
        if (!goal->Complete() && AsksForDragonPower(goal->GoalType()))
            goal->SetSatisfactionCount(DrawnObject::S().TotalDragonPower);
}
