#include "save/records/LevelRecords.h"

#include "core/app/Faults.h"

SaveData_FogMap::Names SaveData_FogMap::GetNames() const {
    Names columns;
    for (int x = 0; x < m_fogGroupIDMap.Width(); ++x) {
        std::vector<std::string>& column = columns.emplace_back();
        for (int y = 0; y < m_fogGroupIDMap.Height(); ++y)
            column.push_back(EnumText(m_fogGroupIDMap.Get(x, y)));
    }
    return columns;
}

void SaveData_FogMap::SetNames(const Names& columns) {
    int width = int(columns.size()), height = width > 0 ? int(columns[0].size()) : 0;
    m_fogGroupIDMap = Grid<FogGroupID>(width, height);
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < std::min(height, int(columns[size_t(x)].size())); ++y) {
            const std::string& name = columns[size_t(x)][size_t(y)];
            std::optional<FogGroupID> group = ParseEnum<FogGroupID>(name);
            if (!group && !name.empty())
                ReportFault("Failed to import FogGroupID[" + std::to_string(x) + "][" + std::to_string(y) +
                            "] : " + name);
            m_fogGroupIDMap.Set(x, y, group.value_or(FogGroupID::NONE));
        }
}

std::vector<std::string> SaveData_FogMap::Joined(const Names& columns) {
    std::vector<std::string> names;
    for (const std::vector<std::string>& column : columns)
        names.insert(names.end(), column.begin(), column.end());
    return names;
}

SaveData_FogMap::Names SaveData_FogMap::Split(const std::vector<std::string>& names, int width, int height) {
    if (width < 0 || height < 0 || uint64_t(width) * uint64_t(height) != names.size())
        throw FormatError("the number of places in a saved fog map is wrong");
    Names columns;
    for (int x = 0; x < width && height > 0; ++x)
        columns.emplace_back(names.begin() + long(x) * height, names.begin() + long(x + 1) * height);
    return columns;
}

void SaveData_Level::ReportLostGoals(const std::exception& error, int expected) const {
    ReportFault(error, "Error loading goals for this level. Expected " + std::to_string(expected) +
                           " goals, but only found " + std::to_string(m_goals.size()) +
                           ".\nWill let the rest of the goals reset to default data.");
}
