#pragma once
#include <memory>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"

/// What something gives. It gives the object that it is named after, so far.
class LootTable {
public:
    explicit LootTable(std::string name) : m_name(std::move(name)) {}
    /// The table of that name, made when there is none.
    static Ptr<LootTable> GetLoot_CreateIfNecessary(const std::string& name);
    std::string DropPrefab() const { return m_name; }

private:
    std::string m_name;
};
