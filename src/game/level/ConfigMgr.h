#pragma once
#include <memory>
#include <string>
#include <vector>

#include "data/SpriteConfigs.h"
#include "engine/core/Task.h"
#include "level/GoalData.h"
#include "level/LevelData.h"

/// The game's four binary tables. Only their headers are read at startup.
class ConfigMgr : public Object {
public:
    using Goals = BinaryTable<std::string, std::vector<GoalData>>;
    using Levels = BinaryTable<std::string, LevelData>;

    static Shared<ConfigMgr> Instance();

    /// Reads the headers; throws if a table is missing.
    void Init();
    bool IsLoaded() const { return bool(m_objectSprites); }
    const std::vector<GoalData>* GetGoalsByLevelID(const std::string& levelId) {
        return Table(m_goals).Get(levelId);
    }
    bool HasLevelData(const std::string& levelId) { return Table(m_levels).Has(levelId); }
    Levels& GetLevels() { return Table(m_levels); }
    SpriteTable<DrawnSpriteConfig>& GetDrawnObjectSpriteConfigs() { return Table(m_drawnSprites); }
    SpriteTable<MatchObjectSpriteDefinition>& GetMatchObjectSpriteDefs() { return Table(m_objectSprites); }
    /// 3 for a challenge, otherwise one for each goal that is a star.
    int GetTotalStarsPossible();
    /// Reads the rows of many levels ahead of use, on the worker pool.
    Task<> LoadWorldMapLevel(std::vector<std::string> levelIds);

private:
    template <class T>
    static T& Table(const std::unique_ptr<T>& table) {
        if (!table) throw InvalidOperation("the tables are not loaded yet");
        return *table;
    }

    std::unique_ptr<Goals> m_goals;
    std::unique_ptr<Levels> m_levels;
    std::unique_ptr<SpriteTable<DrawnSpriteConfig>> m_drawnSprites;
    std::unique_ptr<SpriteTable<MatchObjectSpriteDefinition>> m_objectSprites;
};
