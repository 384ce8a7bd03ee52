#pragma once
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "level/LevelData.h"

/// The table of all levels, with records that developers add while the game runs.
class UberDictionaryForLevelData {
public:
    /// Only from the table; null if it isn't there.
    const LevelData* operator[](const std::string& id) const;
    /// The table's record, or else the added one, or null.
    const LevelData* TryGetValue(const std::string& id) const;
    /// Keeps an existing one.
    void Add(const std::string& id, LevelData record);
    void Clear() { m_added.Clear(); }

    /// Both kinds together.
    int Count() const;
    /// The added ones first. Reads the whole table, so prefer asking for single levels.
    std::vector<const LevelData*> Values() const;
    // Only the added ones.
    auto begin() const { return m_added.begin(); }
    auto end() const { return m_added.end(); }

private:
    Map<std::string, LevelData> m_added;
};
