// Questions about all dragons of the current area.
#include <algorithm>

#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "level/LevelDataManager.h"
#include "save/records/ProgressRecords.h"

bool Monster::IsActive() const {
    return S().ActiveMonsters.Contains(const_cast<Monster*>(this));
}
bool Monster::AllMonstersAlseep() {
    return S().ActiveMonsters.IsEmpty() && Here().TotalDragonPower > 0;
}
int Monster::CountNumInState(MonsterStateID state) {
    int count = 0;
    for (const Ref<Monster>& dragon : S().Monsters) count += dragon && dragon->MonsterState == state;
    return count;
}
int Monster::NumConcurrentHarvestersAllowed() {
    return TableValues::Get().MaxConcurrentHarvesters;
}
bool Monster::HarvesterCapHit() {
    return CountNumInState(MonsterStateID::Harvest) + CountNumInState(MonsterStateID::DropItem) >=
           NumConcurrentHarvestersAllowed();
}
bool Monster::HarvesterCapForHomeStartHit() {
    return CountNumInState(MonsterStateID::Harvest) + CountNumInState(MonsterStateID::DropItem) > 0;
}
int Monster::SumOf(int Monster::*field) {
    int sum = 0;
    for (const Ref<Monster>& dragon : S().Monsters)
        if (dragon) sum += dragon.Get()->*field;
    return sum;
}

int Monster::TryGetCampTotalStars() {
    return LevelDataManager::SavedCampStats().m_starsEarned;
}
int Monster::GetTotalDragonsDiscovered() {
    int count = 0;
    for (const auto& kind : MatchObjectDefinition::S().Definitions)
        count += kind.value->IsAMonsterDef() &&
                 (kind.value->m_discoveryState == DiscoveryItemStateID::JustDiscoveredAndUnlockable ||
                  kind.value->m_discoveryState == DiscoveryItemStateID::Discovered);
    return count;
}

// ---- For work on a land ----

namespace {
/// Dragons from one kind upwards in its chain; all for an empty name.
struct KindOfWorker {
    bool isAny;
    Ptr<MatchObjectDefinition> least;

    explicit KindOfWorker(const std::string& name)
        : isAny(name.empty()), least(isAny ? nullptr : MatchObjectDefinition::Find(name)) {}
    bool Fits(const MonsterInfo& dragon) const {
        const auto& kind = dragon.Definition;
        return kind && (isAny || (least && kind->m_locKey_Chain == least->m_locKey_Chain &&
                                  kind->ChainPosition >= least->ChainPosition));
    }
};
bool IsLower(const MonsterInfo& one, const MonsterInfo& other) {
    return one.Definition->ChainPosition < other.Definition->ChainPosition;
}
bool CanWork(MonsterStateID state) {
    using Is = MonsterStateID;
    return state != Is::Sleep && state != Is::Farming && state != Is::Temp && state != Is::WaitFarming &&
           state != Is::InEggStorage;
}
bool IsFreeToWork(const Ref<Monster>& dragon) {
    return dragon && dragon->Idle() && !dragon->AwayFromHome() && CanWork(dragon->MonsterState);
}
}  // namespace

std::optional<MonsterInfo> Monster::GetWorkMonster() {
    constexpr int k_choice = 10;
    for (bool isSent : {false, true}) {
        List<MonsterInfo> some;
        for (const Ref<Monster>& dragon : S().ActiveMonsters)
            if (some.Count() < k_choice && IsFreeToWork(dragon) && dragon->IsSent() == isSent)
                some.Add(dragon->CreateMonsterInfo());
        if (!some.IsEmpty()) return Globals::RandomElement(some);
        for (const auto& dragon : S().InActiveMonsters)
            if (CanWork(dragon.value.StateID)) return dragon.value;
    }
    return {};
}
std::vector<MonsterInfo> Monster::GetWorkMonsters(const std::string& name) {
    KindOfWorker wanted(name);
    std::vector<MonsterInfo> free;
    for (const Ref<Monster>& dragon : S().Monsters)
        if (IsFreeToWork(dragon)) free.push_back(dragon->CreateMonsterInfo());
    for (const auto& dragon : S().InActiveMonsters)
        if (CanWork(dragon.value.StateID)) free.push_back(dragon.value);
    std::erase_if(free, [&](const MonsterInfo& dragon) { return !wanted.Fits(dragon); });
    std::ranges::stable_sort(free, &IsLower);
    return free;
}
std::optional<MonsterInfo> Monster::GetWorkMonsterByVezName(const std::string& name) {
    if (name.empty()) return GetWorkMonster();
    std::vector<MonsterInfo> free = GetWorkMonsters(name);
    if (free.empty()) return {};
    auto disturbance = [](const MonsterInfo& dragon) {
        Ref<DrawnObject> outside = Here().GuidMap[dragon.Guid];
        return !outside ? 1 : outside->AsMonster()->IsSent() ? 2 : 0;
    };
    return *std::ranges::min_element(free, {}, disturbance);
}
std::optional<MonsterInfo> Monster::GetSleptMonsterInfo(const std::string& name) {
    KindOfWorker wanted(name);
    std::optional<MonsterInfo> lowest;
    for (const auto& dragon : S().InActiveMonsters)
        if (dragon.value.StateID == MonsterStateID::Sleep && wanted.Fits(dragon.value) &&
            (!lowest || IsLower(dragon.value, *lowest)))
            lowest = dragon.value;
    return lowest;
}

// ---- The best ----

std::array<std::string, 3> Monster::SetBestDragons() {
    std::vector<Ptr<MatchObjectDefinition>> all;
    for (const Ref<Monster>& dragon : S().Monsters)
        if (dragon) all.push_back(dragon->Definition);
    for (const auto& dragon : S().InActiveMonsters)
        if (dragon.value.Definition) all.push_back(dragon.value.Definition);
    std::array<std::string, 3> best;
    for (std::string& place : best) {
        if (all.empty()) break;
        auto strongest = all.begin();
        for (auto each = all.begin(); each != all.end(); ++each) {
            int lead = (*each)->DragonPower - (*strongest)->DragonPower;
            if (lead > 0 || (lead == 0 && *each != *strongest && Globals::CoinFlip())) strongest = each;
        }
        place = (*strongest)->PrefabName;
        all.erase(strongest);
    }
    return best;
}

int Monster::GetMonsterChainMaxLv(const std::string& chainKey) {
    int highest = 0;
    auto look = [&](const Ptr<MatchObjectDefinition>& kind) {
        if (kind && kind->m_locKey_Chain == chainKey) highest = std::max(highest, kind->ChainPosition);
    };
    for (const Ref<Monster>& dragon : S().Monsters)
        if (dragon) look(dragon->Definition);
    for (const auto& dragon : S().InActiveMonsters) look(dragon.value.Definition);
    return highest;
}
