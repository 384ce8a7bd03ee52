#include "objects/merge/MatchRecipe.h"

#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/LoadScript.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootTable.h"
#include "objects/PrefabDB.h"

std::string MatchOutput::GetOutput() const {
    if (PrefabDB::PrefabExists(m_outputPrefabName)) return m_outputPrefabName;
    if (Ptr<LootTable> table = Globals::TryGetLoot(m_outputPrefabName)) return table->DropPrefab();
    ReportFault("Croikey! There's a MatchOutput with no actual output defined!");
    return {};
}

namespace {
struct Row {
    ObjectName input, secondInput;
    CategoryID category = CategoryID::NONE;
    LootTableName output;
    LootGroupName group;
    bool alwaysOutput = false;
    float chance = 0;
    std::array<LootTableName, 4> items;  // only up to the first empty one
    std::array<std::optional<float>, 4> weights;
    std::array<std::optional<RangeI>, 4> counts;

    static void Describe(Fields<Row>& fields) {
        fields.Add("Match Input Item", &Row::input).Add("Default Output", &Row::output);
        fields.Add("Loot", &Row::group).Add("Also Drop Default Even if Chance Drops", &Row::alwaysOutput);
        fields.Add("Chance of a Chance Drop", &Row::chance).Add("Merge Category", &Row::category);
        fields.Add("Additional Input Item", &Row::secondInput).AddEach("Chance Item #", &Row::items);
        fields.AddEach("Weight #", &Row::weights).AddEach("Drop Count #", &Row::counts);
    }
};

std::unique_ptr<MatchRecipe> RecipeOf(const Row& row) {
    auto recipe = std::make_unique<MatchRecipe>();
    recipe->m_inputPrefabName = row.input;
    recipe->m_defaultOutput.m_outputPrefabName = row.output;
    if (LootAdsDefinition::Find(row.group)) recipe->lootDef = row.group;
    recipe->m_defaultDropsEvenIfChanceDrops = row.alwaysOutput;
    recipe->m_chanceOfAChanceDrop = row.chance;
    recipe->m_inputCategory = row.category;
    recipe->m_second_input_ID = row.secondInput;
    for (size_t i = 0; i < row.items.size() && !row.items[i].empty(); ++i) {
        float weight = row.weights[i].value_or(1);
        RangeI count = row.counts[i].value_or(RangeI{1, 1});
        DebugPrint(&DEBUG::LogRecipes, "-------Adding Recipe Output: [{0}] -> {1}% chance of [{2}] x {3}",
                   recipe->m_inputPrefabName, weight * 100, row.items[i], count.ToString());
        recipe->m_additionalChanceOutputs.Add({row.items[i], count}, weight);
    }
    return recipe;
}
}  // namespace

void MatchRecipe::Register() {
    RegisterTable<Row>(ExcelTextDatabase::kCombos);
    LoadScript::Read(LoadScriptID::MatchRecipes, [] { return LoadRecipes(500); });
}

Task<> MatchRecipe::LoadRecipes(int rowsPerFrame) {
    if (S().isLoaded) co_return;
    S().isLoaded = true;
    int rows = 0;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kCombos)) {
        auto row = ReadRow<Row>(cells);
        if (row.input.empty()) continue;
        try {
            if (S().MatchRecipes.ContainsKey(row.input))
                throw InvalidOperation("the input already has a recipe");
            auto recipe = RecipeOf(row);
            S().MatchRecipes.Add(row.input, recipe.get());
            S().owned.Items().push_back(std::move(recipe));
        } catch (const std::exception& error) {
            LogError("加载配方表错误: Match Input Item = " + row.input + " " + error.what());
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
