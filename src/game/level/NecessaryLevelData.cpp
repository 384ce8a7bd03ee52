#include "level/NecessaryLevelData.h"

#include <algorithm>

#include "board/fog/DeadLevel.h"
#include "data/PackedCodec.h"
#include "save/engine/ZoSaveLoad.h"

void NecessaryLevelData::Describe(Fields<NecessaryLevelData>& fields) {
    using T = NecessaryLevelData;
    fields.Add<&T::LevelID>()
        .Add<&T::LevelChainNumber>()
        .Add<&T::IsChallenge>()
        .Add<&T::IsSecret>()
        .Add<&T::StartsVisible>()
        .Add<&T::MaxStars>()
        .Add<&T::M_LocKey_OnMap>()
        .Add<&T::Parents>();
}
void NecessaryLevelData::File::Describe(Fields<File>& fields) {
    fields.Add<&File::TotalHomeStarsPossible>()
        .Add<&File::TotalLevelStarsPossible>()
        .Add<&File::TotalChallengePossible>()
        .Add<&File::Levels>();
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
    for (NecessaryLevelData& level : file.Levels) {
        level.Stats = LoadStats(level.LevelID);
        s.NecessaryLevelDataDictionary.GetOrAdd(level.LevelID) = std::move(level);
    }
}

NecessaryLevelData& NecessaryLevelData::Of(const std::string& levelId) {
    auto& levels = S().NecessaryLevelDataDictionary;
    if (NecessaryLevelData* known = levels.Find(levelId)) return *known;
    return levels.Set(levelId, {.LevelID = levelId, .Stats = LoadStats(levelId)});
}

void NecessaryLevelData::Reset() {
    for (auto&& level : S().NecessaryLevelDataDictionary) level.value.Stats = LoadStats(level.key);
}

int NecessaryLevelData::GetMapLocationDeadLevel() const {
    int levels = DeadLevel::S().DeadLevels.Count();
    if (MaxStars < 1) return EverCompleted() ? 0 : levels;
    float done = float(EverCompleted() + Stats.m_maxStarsAchieved) / float(MaxStars + 1);
    return ToInt(std::max(1 - done, 0.f) * float(levels));  // levels may have lost stars since
}
