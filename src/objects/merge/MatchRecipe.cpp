#include "objects/merge/MatchRecipe.h"

#include "assets/PrefabDB.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "data/ExcelTextDatabase.h"
#include "devtools/DEBUG.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootTable.h"

std::string MatchOutput::GetOutput() const {
    if (PrefabDB::PrefabExists(m_outputPrefabName)) return m_outputPrefabName;
    if (Ptr<LootTable> table = Globals::TryGetLoot(m_outputPrefabName)) return table->DropPrefab();
    ReportFault("Croikey! There's a MatchOutput with no actual output defined!");
    return {};
}

std::unique_ptr<MatchRecipe> MatchRecipe::FromRow(const ExcelRow& row) {
    auto recipe = std::make_unique<MatchRecipe>();
    recipe->m_inputPrefabName = row["Match Input Item"].String();
    recipe->m_defaultOutput.m_outputPrefabName = row["Default Output"].String();
    if (row.HasColumn("Loot") && LootAdsDefinition::Find(row["Loot"].String()))
        recipe->lootDef = row["Loot"].String();
    recipe->m_defaultDropsEvenIfChanceDrops = row["Also Drop Default Even if Chance Drops"].Bool();
    recipe->m_chanceOfAChanceDrop = row["Chance of a Chance Drop"].Float();
    recipe->m_inputCategory = row["Merge Category"].Enum<CategoryID>();
    if (row.HasColumn("Additional Input Item"))
        recipe->m_second_input_ID = row["Additional Input Item"].String();
    for (int n = 1; n <= 4; ++n) {
        auto cell = [&](const char* caption) -> const ExcelCell& {
            return row[caption + (" " + std::to_string(n))];
        };
        if (!cell("Chance Item").HasValue()) break;
        float weight = cell("Weight").HasValue() ? cell("Weight").Float() : 1;
        DebugPrint(&DEBUG::LogRecipes, "{0} may also give {1}", recipe->m_inputPrefabName,
                   cell("Chance Item").String());
        recipe->m_additionalChanceOutputs.Add(
            {cell("Chance Item").String(), cell("Drop Count").RangeI().value_or(RangeI{1, 1})}, weight);
    }
    return recipe;
}

Task<> MatchRecipe::LoadRecipes(int rowsPerFrame) {
    if (S().isLoaded) co_return;
    S().isLoaded = true;
    int rows = 0;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kCombos)) {
        std::string input = row["Match Input Item"].String();
        if (input.empty()) continue;
        try {
            if (S().MatchRecipes.ContainsKey(input)) throw InvalidOperation("the input has a recipe already");
            auto recipe = FromRow(row);
            S().MatchRecipes.Add(input, recipe.get());
            S().owned.Items().push_back(std::move(recipe));
        } catch (const std::exception& error) {
            LogError("加载配方表错误: Match Input Item = " + input + " " + error.what());
        }
        if (++rows % rowsPerFrame == 0) co_await NextFrame();
    }
}

void MatchRecipe::CleanUp() {
    S().MatchRecipes.Clear();
    S().owned.Items().clear();
}

List<std::string> MatchRecipe::GetPrefabsOfOutputs() const {
    List<std::string> outputs;
    auto add = [&](const std::string& name) {
        if (!name.empty()) outputs.Add(name);
    };
    bool hasChances = !m_additionalChanceOutputs.Elements.IsEmpty();
    if (hasChances && Globals::Chance(m_chanceOfAChanceDrop)) {
        MatchOutput chance = m_additionalChanceOutputs.GetRandomElementWeighted();
        if (m_defaultDropsEvenIfChanceDrops) add(m_defaultOutput.GetOutput());
        for (int left = chance.m_dropAmountRange.Random(); left > 0; --left) add(chance.GetOutput());
    } else if (lootDef.empty() || m_defaultDropsEvenIfChanceDrops) {
        add(m_defaultOutput.GetOutput());
    }
    if (Ptr<LootAdsDefinition> group = LootAdsDefinition::Find(lootDef))
        if (auto drawn = group->Prob())
            for (const auto& item : *drawn)
                for (int left = item.value; left > 0; --left) add(item.key);
    if (outputs.IsEmpty()) {
        ReportFault("Outputs list for matching [" + m_inputPrefabName +
                    "] is empty! Returning default item.");
        add(m_defaultOutput.GetOutput());
    }
    return outputs;
}
