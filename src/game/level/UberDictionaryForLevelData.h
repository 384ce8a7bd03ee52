#pragma once
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "level/LevelData.h"

/// The table of all levels, with records that developers add while the game runs.
class UberDictionaryForLevelData {
public:
    /// Of the table only; null for a level that it lacks.
    const LevelData* operator[](const std::string& id) const;
    /// The table's record, else the added one, else null.
    const LevelData* TryGetValue(const std::string& id) const;
    /// One that was added before stays.
    void Add(const std::string& id, LevelData record);
    void Clear() { m_added.Clear(); }

    /// Both kinds together.
    int Count() const;
    /// The added ones first. This reads the whole table: ask for single levels instead.
    std::vector<const LevelData*> Values() const;
    // Only what was added.
    auto begin() const { return m_added.begin(); }
    auto end() const { return m_added.end(); }

private:
    Map<std::string, LevelData> m_added;
};
