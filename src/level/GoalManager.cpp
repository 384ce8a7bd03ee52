#include "level/GoalManager.h"

#include "core/game/Game.h"
#include "level/GameActionHandler.h"
#include "level/Goal.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"

namespace {
bool AsksForDragonPower(GameActionTypeID type) {
    return type == GameActionTypeID::DragonPower || type == GameActionTypeID::DragonPowerPlus ||
           PremiumLandID(type) > 0;
}
}  // namespace

void GoalManager::DragonPowerChanged() {
    Shared<Level> level = Game::S().CurrentLevel;
    if (!level || level->m_state != LevelStateID::Playing) return;
    for (const auto& [group, goal] : level->FogGoals)
        if (!goal->Complete() && AsksForDragonPower(goal->GoalType()))
            goal->SetSatisfactionCount(DrawnObject::Here().TotalDragonPower);
}
