#include "worldmap/LocationLevels.h"

#include <algorithm>

#include "core/app/DEBUG.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/objects/Globals.h"
#include "devtools/ConsoleCommands.h"
#include "level/NecessaryLevelData.h"
#include "level/challenge/ChallengeLevelData.h"
#include "worldmap/WorldMapManager.h"

namespace {
using Config = FablecrestAppConfig;

const NecessaryLevelData* Find(const std::string& levelId) {
    return NecessaryLevelData::S().NecessaryLevelDataDictionary.Find(levelId);
}
bool EverCompleted(const NecessaryLevelData* level) {
    return level && level->EverCompleted();
}
}  // namespace

bool LocationLevels::IsAHomeArea() const {
    return LevelId == Globals::k_homeLevelID;
}

const NecessaryLevelData* LocationLevels::Regular() const {
    return Find(LevelId);
}
const NecessaryLevelData* LocationLevels::Challenge() const {
    return HasChallengeLevel() ? Find(LevelIdChallenge) : nullptr;
}
bool LocationLevels::HasActiveChallenge() const {
    return HasChallengeLevel() && Config::CHALLENGE_LEVELS_ENABLED();
}
const NecessaryLevelData* LocationLevels::ActiveLevelData() const {
    const NecessaryLevelData* challenge = HasActiveChallenge() ? Challenge() : nullptr;
    bool isOffered = challenge && (ConsoleCommands::S().TEST_CHALLENGES_MODE_ENABLED ||
                                   challenge->Stats.m_timesWon < ChallengeLevelData::Stages());
    return isOffered ? challenge : Regular();
}
const std::string& LocationLevels::ActiveLevelID() const {
    return HasChallengeLevel() && ActiveLevelData() == Challenge() ? LevelIdChallenge : LevelId;
}

bool LocationLevels::IsSecret() const {
    const NecessaryLevelData* level = ActiveLevelData();
    return level && level->IsSecret;
}

bool LocationLevels::IsUnlocked() const {
    constexpr const char* k_behindTowers = "Level_Grasslands_8";
    const NecessaryLevelData* regular = Regular();
    if (DEBUG::S().UnlockAllLevels) return true;
    if (regular && regular->StartsVisible) return true;
    if (EverCompleted(regular) || EverCompleted(Challenge())) return true;
    if (WorldMapManager::IsSecondVersion()) {
        if (IsAHomeArea()) return WorldMapManager::isWorldMapV2CampUnlocked();
        if (LevelId == k_behindTowers && !WorldMapManager::AreAllTowersDestroyed("star")) return false;
    }
    return regular && std::ranges::any_of(regular->Parents, [](const std::string& parent) {
               return EverCompleted(Find(parent));
           });
}

bool LocationLevels::ShouldActivateChildrenOnMap() const {
    return EverCompleted(Regular()) || (HasActiveChallenge() && EverCompleted(Challenge()));
}
bool LocationLevels::StartsVisibleOnMap() const {
    const NecessaryLevelData* level = HasActiveChallenge() ? Challenge() : Regular();
    return level && level->StartsVisible;
}

bool LocationLevels::ShouldBeVisible() const {
    return IsUnlocked() || (WorldMapManager::IsSecondVersion() && !IsSecret());
}
