#include "level/NecessaryLevelData.h"

#include <algorithm>

#include "board/fog/DeadLevel.h"
#include "data/PackedCodec.h"
#include "save/engine/ZoSaveLoad.h"

void NecessaryLevelData::Row::Describe(Fields<Row>& fields) {
    fields.Add("LevelID", &Row::LevelID)
        .Add("LevelChainNumber", &Row::LevelChainNumber)
        .Add("IsChallenge", &Row::IsChallenge)
        .Add("IsSecret", &Row::IsSecret)
        .Add("StartsVisible", &Row::StartsVisible)
        .Add("MaxStars", &Row::MaxStars)
        .Add("M_LocKey_OnMap", &Row::M_LocKey_OnMap)
        .Add("Parents", &Row::Parents);
}
void NecessaryLevelData::File::Describe(Fields<File>& fields) {
    fields.Add("TotalHomeStarsPossible", &File::TotalHomeStarsPossible)
        .Add("TotalLevelStarsPossible", &File::TotalLevelStarsPossible)
        .Add("TotalChallengePossible", &File::TotalChallengePossible)
        .Add("Levels", &File::Levels);
}

namespace {
SaveData_LevelStats LoadStats(const std::string& levelId) {
    std::string file = ZoSaveLoad::GetLevelStatsFileName(levelId);
    return ZoSaveLoad::LoadIfSound<SaveData_LevelStats>(file).value_or(SaveData_LevelStats());
}
}  // namespace

void NecessaryLevelData::Deserialize(std::string_view bytes) {
    ByteReader reader(bytes);
    File file = ReadPacked<File>(reader);
    Statics& s = S();
    s.TotalHomeStarsPossible = file.TotalHomeStarsPossible;
    s.TotalLevelStarsPossible = file.TotalLevelStarsPossible;
    s.TotalChallengePossible = file.TotalChallengePossible;
    s.NecessaryLevelDataDictionary.Clear();
    for (Row& row : file.Levels) {
        NecessaryLevelData& level = Of(row.LevelID);
        level.LevelChainNumber = row.LevelChainNumber;
        level.IsChallenge = row.IsChallenge;
        level.IsSecret = row.IsSecret;
        level.StartsVisible = row.StartsVisible;
        level.MaxStars = row.MaxStars;
        level.M_LocKey_OnMap = std::move(row.M_LocKey_OnMap);
        level.Parents = std::move(row.Parents);
    }
}

NecessaryLevelData& NecessaryLevelData::Of(const std::string& levelId) {
    auto& levels = S().NecessaryLevelDataDictionary;
    if (NecessaryLevelData* known = levels.Find(levelId)) return *known;
    NecessaryLevelData& level = levels.GetOrAdd(levelId);
    level.Stats = LoadStats(levelId);
    return level;
}

void NecessaryLevelData::Reset() {
    for (auto&& level : S().NecessaryLevelDataDictionary) level.value.Stats = LoadStats(level.key);
}

int NecessaryLevelData::GetMapLocationDeadLevel() const {
    int levels = DeadLevel::S().DeadLevels.Count();
    if (MaxStars < 1) return EverCompleted() ? 0 : levels;
    float done = float(EverCompleted() + Stats.m_maxStarsAchieved) / float(MaxStars + 1);
    return ToInt(std::max(1 - done, 0.f) * float(levels));  // a level may have lost stars since
}
