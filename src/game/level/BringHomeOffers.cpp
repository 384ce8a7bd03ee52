// What can be taken home from a level, drawn again after each win.
#include <algorithm>
#include <climits>

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "level/BringHomeOffers.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "loot/EggNestChestMap.h"
#include "loot/VictoryChestManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
using Kind = Ptr<MatchObjectDefinition>;

class Drawing {
public:
    explicit Drawing(const LevelData& level) : m_level(level) {}

    List<BringHomeOffer> Draw() {
        m_allowed = LevelDataManager::GetNumPickAndChooseRewardsAllowed();
        if (m_allowed < 1) {
            ReportFault("尝试向带回家菜单添加奖励, 但是关卡表示最大能带回的数量为: " +
                        std::to_string(m_allowed) + ".没办法获得奖励.");
            return {};
        }
        m_freeLimit = m_level.MaxFreeLoot < 0 ? INT_MAX : m_level.MaxFreeLoot;
        AddVictoryChest();
        AddEgg();
        if (Globals::Chance(m_level.PremiumLootChance)) Add(m_level.PremiumReward());
        AddFreeEggChest();
        List<Ref<DrawnObject>> onBoard = AddForced();
        AddRewards();
        AddFromBoard(std::move(onBoard));
        return m_offers;
    }

private:
    void Add(Kind kind, bool isFree = false, int count = 1, Ref<DrawnObject> object = {}) {
        if (kind) m_offers.Add({kind, object, isFree, count});
    }
    Kind AnyEgg() const {
        Kind rare = m_level.RareRewardEggDefinition();
        return rare && Globals::Chance(m_values.RareEggChance) ? rare : m_level.FreeRewardEgg();
    }

    void AddVictoryChest() {
        if (!VictoryChestManager::FeatureIsActive() || !m_level.HasTimedChests()) return;
        std::vector<std::string> sizes = Globals::Chance(m_values.RareEggChance)
                                             ? m_level.TimedChests_BigSize()
                                             : m_level.TimedChests_BasicSize();
        size_t tier = size_t(VictoryChestManager::GetCurrentTierIndex());
        if (tier < sizes.size()) Add(MatchObjectDefinition::Find(sizes[tier]));
    }

    void AddEgg() {
        bool isFree = m_freeLimit > 0 && Globals::Chance(VictoryChestManager::FeatureIsActive()
                                                             ? m_values.BasicEggIsFreeChance_VictoryChest
                                                             : m_values.BasicEggIsFreeChance);
        if (!isFree && !Globals::Chance(m_values.ChanceOfBasicEggIfNotFree)) return;
        Add(AnyEgg(), isFree);
        m_picks = 1;
        m_free = isFree;
    }

    void AddFreeEggChest() {
        if (!Globals::Chance(m_values.ChanceOfFreeEggChest)) return;
        Kind egg = AnyEgg();
        if (!egg || DrawnObject::GetCampDragonPower(false) < egg->LEVEL_EGG_Proxy_MinDragonPower) return;
        Add(Globals::Chance(m_values.ChanceOfFreeEggVaultInsteadOfChest)
                ? EggNestChestMap::TryGetVaultDefinition(egg->PrefabName)
                : EggNestChestMap::TryGetChestDefinition(egg->PrefabName),
            true);
    }

    /// Adds what is always offered, and returns the rest of the board.
    List<Ref<DrawnObject>> AddForced() {
        List<Ref<DrawnObject>> others, all = DrawnObject::GetCanBringHomeList();
        for (int i = all.Count() - 1; i >= 0; --i)
            if (all[i]->Definition->ForceIntoTakeHomeList)
                Add(all[i]->Definition, all[i]->Definition->TakeHomeCost == 0, 1, all[i]);
        for (const Ref<DrawnObject>& object : all)
            if (!object->Definition->ForceIntoTakeHomeList) others.Add(object);
        return others;
    }

    void AddFree(Kind kind, int most) {
        if (m_free >= m_freeLimit || m_picks >= most || !kind) return;
        int count = m_values.CountRangePerNormalFreeItem.Random();
        Add(kind, true, count >= 3 && Globals::CoinFlip() ? 2 : std::max(count, 1));
        ++m_free;
        ++m_picks;
    }

    void AddRewards() {
        if (m_free < m_freeLimit && m_picks < m_allowed && m_level.FreeCoin1Definition()) {
            Add(m_level.FreeCoin1Definition(), true,
                m_level.FreeCoinCountRange ? std::max(m_level.FreeCoinCountRange->Random(), 1) : 1);
            ++m_free;
            ++m_picks;
        }
        List<Kind> nests;
        for (auto [nest, chance] : {std::pair(m_level.ExaltedReward_Nest(), m_values.ExaltedNestChance),
                                    std::pair(m_level.EliteReward_Nest(), m_values.EliteNestChance)})
            if (m_picks < m_allowed && nest && Globals::Chance(chance)) {
                nests.Add(nest);
                ++m_picks;
            }
        int rewards = Globals::RandomInt(1, 2);
        AddFree(m_level.FreeReward_Chance1(), m_allowed - 1);
        if (rewards == 2) AddFree(m_level.FreeReward_Chance2(), m_allowed - 1);
        for (const Kind& nest : nests) Add(nest);
    }

    /// As many as there is room for. If creatures are left out, one still gets a place.
    void AddFromBoard(List<Ref<DrawnObject>> onBoard) {
        if (m_picks >= m_allowed || m_level.DisableCreationLoot) return;
        List<Ref<DrawnObject>> creatures;
        while (onBoard.Count() > m_allowed - m_picks) {
            Ref<DrawnObject> out = Globals::RemoveRandomElement(onBoard);
            if (out->AsMonster()) creatures.Add(out);
        }
        if (!creatures.IsEmpty()) onBoard.Insert(0, Globals::RandomElement(creatures));
        for (const Ref<DrawnObject>& object : onBoard) Add(object->Definition, false, 1, object);
    }

    const LevelData& m_level;
    const TableValues& m_values = TableValues::Get();
    List<BringHomeOffer> m_offers;
    int m_allowed = 0, m_freeLimit = 0, m_picks = 0, m_free = 0;
};
}  // namespace

List<BringHomeOffer> DrawBringHomeOffers(const LevelData& level) {
    return Drawing(level).Draw();
}
