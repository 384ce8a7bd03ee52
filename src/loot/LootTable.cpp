#include "loot/LootTable.h"

namespace {
struct LootTables {
    Map<std::string, std::unique_ptr<LootTable>> byName;
};
}  // namespace

Ptr<LootTable> LootTable::GetLoot_CreateIfNecessary(const std::string& name) {
    auto& table = Static<LootTables>().byName.GetOrAdd(name);
    if (!table) table = std::make_unique<LootTable>(name);
    return table.get();
}
