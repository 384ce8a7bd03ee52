#include "level/LevelDataManager.h"

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/FileUtils.h"
#include "engine/files/Files.h"
#include "engine/text/Numbers.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "level/UberDictionaryForLevelData.h"
#include "loot/Currencies.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"

UberDictionaryForLevelData& LevelDataManager::LevelData() {
    return Static<UberDictionaryForLevelData>();
}

void LevelDataManager::LoadLevelData() {
    LevelData().Clear();
    NecessaryLevelData::Deserialize(
        Files::Read(FileUtils::Instance()->GetFilePath(NecessaryLevelData::BinPath)));
    ReTallyNumStarsEarned();
}

void LevelDataManager::ReTallyNumStarsEarned() {
    int stars = 0;
    for (const auto& level : NecessaryLevelData::S().NecessaryLevelDataDictionary)
        stars += level.value.CombinedStarTotal();
    S().TotalLevelStarsEarned = stars;
    S().TotalHomeStarsEarned = Game::InAHomeArea()
                                   ? Game::S().CurrentLevel->Data.Goals().GoalsCompleteInAllChains()
                                   : SavedCampStats().m_starsEarned;
    Currencies::UpdateShopPips();
}

int LevelDataManager::TotalStarsPossible() {
    const NecessaryLevelData::Statics& all = NecessaryLevelData::S();
    return all.TotalLevelStarsPossible + all.TotalHomeStarsPossible + all.TotalChallengePossible;
}

SaveData_HomeStats LevelDataManager::SavedCampStats() {
    if (NecessaryLevelData::S().NecessaryLevelDataDictionary.Contains(Globals::k_homeLevelID))
        return ZoSaveLoad::LoadHomeStats();
    ReportFault(std::string("Could not find level with ID: ") + Globals::k_homeLevelID);
    return {};
}

int LevelDataManager::GetNumLevelsWon() {
    int won = 0;
    for (const auto& level : NecessaryLevelData::S().NecessaryLevelDataDictionary)
        won += level.value.EverCompleted();
    return won;
}

int LevelDataManager::GetNumPickAndChooseRewardsAllowed() {
    constexpr int k_fewest = 2, starsForMore[] = {1, 25, 50, 75, 100, 150, 200, 300};
    int allowed = k_fewest;
    for (int stars : starsForMore) allowed += TotalStarsEarned() >= stars;
    return allowed;
}

bool LevelDataManager::UnlockedRewardsYet() {
    const std::string first = "Level_Grasslands_3";  // the first level with rewards
    const ::LevelData* level = LevelData()[first];
    if (!level) ReportFault("Could not find Level ID " + first + " in the LevelData dictionary.");
    return !level || (Game::InLevelOrHome() && Game::S().CurrentLevel->ID == first) || level->EverCompleted();
}

void LevelDataManager::SetHighestLevelId(int chainNumber) {
    S().HighestLevelID = std::max(S().HighestLevelID, chainNumber);
}
void LevelDataManager::SetHighestLevelId(const std::string& chainNumber) {
    if (auto number = TryParse<int>(chainNumber)) SetHighestLevelId(*number);
}
