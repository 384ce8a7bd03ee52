#include "loot/LootListDefinition.h"

#include "data/ExcelTextDatabase.h"

void LootListDefinition::LoadPredefinedBundles() {
    if (S().isloaded) return;
    S().isloaded = true;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kLootLists)) {
        std::string id = row["List ID"].String();
        if (id.empty()) continue;
        auto list = std::make_shared<LootListDefinition>();
        for (char n : {'1', '2', '3', '4', '5'}) {
            const ExcelCell& item = row[std::string("Item ") + n];
            if (!item.HasValue()) break;
            const ExcelCell& count = row[std::string("Count ") + n];
            list->Items.Add({item.String(), count.HasValue() ? count.Int32() : 1});
        }
        S().Definitions.Add(id, list);
    }
}
