#include "loot/LootAdsDefinition.h"

#include <algorithm>
#include <charconv>
#include <climits>

#include "core/app/Faults.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "loot/LootTable.h"

namespace {
constexpr int k_million = 1'000'000;

template <class Number>
std::vector<Number> Numbers(const ExcelCell& cell) {
    std::vector<Number> numbers;
    const std::vector<std::string> texts = cell.StringArray().value_or(std::vector<std::string>());
    for (const std::string& text : texts) {
        Number number = 0;
        const char* end = text.data() + text.size();
        auto read = std::from_chars(text.data(), end, number);
        if (read.ec != std::errc() || read.ptr != end)
            ReportFault("A loot group has a text in the place of a number: " + text);
        numbers.push_back(number);
    }
    return numbers;
}
}  // namespace

Task<> LootAdsDefinition::LoadPredefinedBundlesStep(int rowsPerFrame) {
    if (S().isLoaded) co_return;
    S().isLoaded = true;
    int rows = 0;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kLoot)) {
        std::string id = row["Id"].String();
        if (id.empty()) continue;
        auto group = std::make_shared<LootAdsDefinition>();
        group->GroupProb = row["GroupProb"].Int32();
        group->ItemID = row["ItemID"].StringArray().value_or(std::vector<std::string>());
        if (row["Type"].HasValue()) group->m_Type = row["Type"].Int32();
        group->ItemCnt = Numbers<int>(row["ItemCnt"]);
        group->ItemProb = Numbers<int64_t>(row["ItemProb"]);
        const ExcelCell& counting = row["ExType"];
        if (counting.HasValue() && counting.Int32() != 1 && group->ItemCnt.empty())
            group->ItemCnt.assign(group->ItemID.size(), 1);
        group->key = row["Txt"].String();
        group->ItemProb.resize(group->ItemID.size());
        S().Definitions.Add(id, group);
        LootTable::RegisterLootGroup(id);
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
        // A saved order may come from an older, longer table.
        int next = GetNext();
        if (next < 0 || next >= int(m_group->ItemID.size())) continue;
        Map<std::string, int> item;
        item.Add(m_group->ItemID[next], m_group->CountOf(next));
        return item;
    }
    return {};
}
