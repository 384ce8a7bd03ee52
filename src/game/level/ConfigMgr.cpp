#include "level/ConfigMgr.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"

Shared<ConfigMgr> ConfigMgr::Instance() {
    struct Statics {
        Shared<ConfigMgr> instance = Make<ConfigMgr>();
    };
    return Static<Statics>().instance;
}

void ConfigMgr::Init() {
    m_goals = std::make_unique<Goals>("goals");
    m_levels = std::make_unique<Levels>("levels");
    m_drawnSprites = std::make_unique<SpriteTable<DrawnSpriteConfig>>("drawnobjectspriteconfigs");
    m_objectSprites = std::make_unique<SpriteTable<MatchObjectSpriteDefinition>>("matchobjectspritedefs");
}

int ConfigMgr::GetTotalStarsPossible() {
    int stars = 0;
    GetLevels().LoadAll([&](const std::string& id, const LevelData& level) {
        if (level.IsChallenge) {
            stars += 3;
            return;
        }
        // In camps and events the stars are goals in chains, elsewhere goals outside them.
        bool areInChains = level.IsAHomeArea || level.IsEventLevel();
        if (const std::vector<GoalData>* goals = GetGoalsByLevelID(id))
            for (const GoalData& goal : *goals) stars += (goal.Chain != GoalChainID::NONE) == areInChains;
    });
    return stars;
}

Task<> ConfigMgr::LoadWorldMapLevel(std::vector<std::string> levelIds) {
    using Rows = std::vector<std::pair<std::string, LevelData>>;
    Levels& levels = GetLevels();
    LogInfo("准备加载地图数据:" + std::to_string(levelIds.size()));

    // Reads all records at once, then gives each worker a share of the ids.
    TableEntry all;
    for (const auto& entry : levels.Entries())
        all.length = std::max(all.length, entry.value.offset + entry.value.length);
    auto data = std::make_shared<std::optional<std::string>>(levels.File().LoadData(all));
    if (!*data) co_return;

    constexpr size_t k_slices = 5;
    size_t share = (levelIds.size() + k_slices - 1) / k_slices;
    std::vector<Task<Rows>> slices;
    for (size_t start = 0; start < levelIds.size(); start += share) {
        std::vector<std::pair<std::string, TableEntry>> wanted;
        for (size_t i = start; i < std::min(start + share, levelIds.size()); ++i)
            if (const TableEntry* entry = levels.Entries().Find(levelIds[i]);
                entry && !levels.IsRead(levelIds[i]))
                wanted.emplace_back(levelIds[i], *entry);
        slices.push_back(RunOnWorker([wanted, data] {
            Rows rows;
            for (const auto& [id, entry] : wanted) {
                ByteReader bytes(std::string_view(**data).substr(
                    std::min<size_t>(entry.offset, (*data)->size()), entry.length));
                rows.emplace_back(id, ReadPacked<LevelData>(bytes));
            }
            return rows;
        }));
    }
    for (Task<Rows>& slice : slices)
        for (auto& [id, row] : co_await slice) levels.Enter(id, std::move(row));
    LogInfo("加载地图数据完成");
}
