#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "foundation/UberDictionary.h"

/// A loot group: if its own chance succeeds, it gives one item, all items, or each by its chance.
struct LootAdsDefinition {
    /// Counts by item, in the group's order; none if nothing was drawn.
    using Drawn = std::optional<Map<std::string, int>>;

    int64_t GroupProb = 0;  // in millionths, like the chances of items
    std::vector<std::string> ItemID;
    std::vector<int> ItemCnt;
    std::vector<int64_t> ItemProb;  // weights for type 1, chances for type 3
    int m_Type = 0;                 // 1: one by weight, 2: all, 3: each by its chance
    std::string key;                // names the text that describes it

    struct Statics {
        UberDictionary<std::string, std::shared_ptr<LootAdsDefinition>> Definitions{"Definitions",
                                                                                    "LootAdsDefinition.cs"};
        bool isLoaded = false;
    };
    static Statics& S() { return Static<Statics>(); }
    /// Call it once; reads `rowsPerFrame` rows per frame. Afterwards every group can be used as a loot table.
    static Task<> LoadPredefinedBundlesStep(int rowsPerFrame);
    static void Register();
    static Ptr<LootAdsDefinition> Find(const std::string& id) {
        const auto* group = S().Definitions.TryGetValue(id);
        return group ? group->get() : nullptr;
    }

    Drawn Prob() const;

    /// Deals the items one by one, more likely ones tending to come earlier.
    class LootJackpot {
    public:
        LootJackpot() = default;
        explicit LootJackpot(const LootAdsDefinition& group) : m_group(&group) {}
        void Reset();
        bool IsEmpty() const { return m_rewards.IsEmpty(); }
        int GetNext();
        Drawn Prob();
        const List<int>& GetSaveDataObject() const { return m_rewards; }
        void LoadFromSaveData(List<int> rewards) { m_rewards = std::move(rewards); }

    private:
        Ptr<const LootAdsDefinition> m_group;
        List<int> m_rewards;  // positions still to be dealt
    };
    LootJackpot GetJackpot() const { return LootJackpot(*this); }

private:
    int CountOf(size_t item) const { return item < ItemCnt.size() ? ItemCnt[item] : 0; }
};
