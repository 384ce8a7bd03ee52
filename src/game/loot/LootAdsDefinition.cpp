#include "loot/LootAdsDefinition.h"

#include <algorithm>
#include <climits>

#include "core/app/Faults.h"
#include "core/game/LoadScript.h"
#include "data/RowReader.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "loot/LootTable.h"

namespace {
constexpr int k_million = 1'000'000;

struct Row {
    std::string id;
    TermName text;
    int chance = 0, type = 0;
    std::optional<int> counting;  // unless this is 1, items without counts come once
    std::vector<LootItemName> items;
    std::vector<int> counts;
    std::vector<int64_t> chances;

    static void Describe(Fields<Row>& fields) {
        fields.Add("Id", &Row::id).Add("GroupProb", &Row::chance).Add("Type", &Row::type);
        fields.Add("ItemID", &Row::items).Add("ItemCnt", &Row::counts).Add("ItemProb", &Row::chances);
        fields.Add("ExType", &Row::counting).Add("Txt", &Row::text);
    }
};
}  // namespace

void LootAdsDefinition::Register() {
    RegisterTable<Row>(ExcelTextDatabase::kLoot);
    LoadScript::Read(LoadScriptID::LootTables, [] { return LoadPredefinedBundlesStep(500); });
}

Task<> LootAdsDefinition::LoadPredefinedBundlesStep(int rowsPerFrame) {
    if (S().isLoaded) co_return;
    S().isLoaded = true;
    int rows = 0;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kLoot)) {
        auto row = ReadRow<Row>(cells);
        if (row.id.empty()) continue;
        auto group = std::make_shared<LootAdsDefinition>();
        group->GroupProb = row.chance;
        group->ItemID.assign(row.items.begin(), row.items.end());
        group->m_Type = row.type;
        group->ItemCnt = row.counts;
        if (row.counting.value_or(1) != 1 && group->ItemCnt.empty())
            group->ItemCnt.assign(group->ItemID.size(), 1);
        group->key = row.text;
        group->ItemProb = row.chances;
        group->ItemProb.resize(group->ItemID.size());
        S().Definitions.Add(row.id, group);
        LootTable::RegisterLootGroup(row.id);
        if (++rows % rowsPerFrame == 0) co_await NextFrame();
    }
}

LootAdsDefinition::Drawn LootAdsDefinition::Prob() const {
    if (GroupProb < EngineRandom::Int(1, k_million)) {
        LogInfo("组概率随机未通过");
        return {};
    }
    Map<std::string, int> drawn;
    auto add = [&](size_t item) { drawn.GetOrAdd(ItemID[item]) += CountOf(item); };
    switch (m_Type) {
        case 1: {
            int64_t sum = 0, running = 0;
            for (int64_t weight : ItemProb) sum += weight;
            float draw = EngineRandom::Float(1, float(sum));
            for (size_t i = 0; i < ItemID.size() && drawn.IsEmpty(); ++i) {
                running += ItemProb[i];
                if (draw > float(running)) continue;
                if (i >= ItemCnt.size()) {
                    ReportFault("掉落错误");
                    return {};
                }
                add(i);
            }
            break;
        }
        case 2:
            for (size_t i = 0; i < ItemID.size(); ++i) add(i);
            break;
        case 3:
            for (size_t i = 0; i < ItemID.size(); ++i)
                if (ItemProb[i] >= EngineRandom::Int(1, k_million)) add(i);
            break;
        default: LogError("没有实现的掉落组类型[" + std::to_string(m_Type) + "]");
    }
    return drawn.IsEmpty() ? Drawn() : Drawn(std::move(drawn));
}

void LootAdsDefinition::LootJackpot::Reset() {
    m_rewards = {};
    std::vector<int64_t> weights = m_group->ItemProb;
    int64_t total = 0;
    for (int64_t weight : weights) total += weight;
    while (total > 0) {
        int64_t draw = EngineRandom::Int(0, int(std::min<int64_t>(total, INT_MAX))), running = 0;
        for (size_t i = 0; i < weights.size(); ++i) {
            running += weights[i];
            if (running <= draw) continue;
            m_rewards.Add(int(i));
            total -= std::exchange(weights[i], 0);
            break;
        }
    }
}

int LootAdsDefinition::LootJackpot::GetNext() {
    int next = m_rewards.First();
    m_rewards.RemoveAt(0);
    return next;
}

LootAdsDefinition::Drawn LootAdsDefinition::LootJackpot::Prob() {
    while (!IsEmpty()) {
        // A saved order may be from an older, longer table.
        int next = GetNext();
        if (next < 0 || next >= int(m_group->ItemID.size())) continue;
        Map<std::string, int> item;
        item.Add(m_group->ItemID[next], m_group->CountOf(next));
        return item;
    }
    return {};
}
