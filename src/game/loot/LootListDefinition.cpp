#include "loot/LootListDefinition.h"

#include "core/game/LoadScript.h"
#include "data/RowReader.h"

namespace {
struct Row {
    std::string id;
    std::array<ObjectName, 5> items;  // only up to the first empty one
    std::array<std::optional<int>, 5> counts;

    static void Describe(Fields<Row>& fields) {
        fields.Add("List ID", &Row::id).AddEach("Item #", &Row::items).AddEach("Count #", &Row::counts);
    }
};
}  // namespace

void LootListDefinition::Register() {
    RegisterTable<Row>(ExcelTextDatabase::kLootLists);
    LoadScript::Read(LoadScriptID::LootTables, &LoadPredefinedBundles);
}

void LootListDefinition::LoadPredefinedBundles() {
    if (S().isloaded) return;
    S().isloaded = true;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kLootLists)) {
        auto row = ReadRow<Row>(cells);
        if (row.id.empty()) continue;
        auto list = std::make_shared<LootListDefinition>();
        for (size_t i = 0; i < row.items.size() && !row.items[i].empty(); ++i)
            list->Items.Add({row.items[i], row.counts[i].value_or(1)});
        S().Definitions.Add(row.id, list);
    }
}
