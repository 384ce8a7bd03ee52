// Questions about all dragons of the present area.
#include <algorithm>

#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "save/engine/ZoSaveLoad.h"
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
    return ZoSaveLoad::LoadHomeStats().m_starsEarned;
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
/// Keeps the lowest of its chain among those that it is shown.
struct LowestDragon {
    Ptr<MatchObjectDefinition> least;  // none for any
    std::optional<MonsterInfo> found{};

    void Look(const MonsterInfo& dragon) {
        const auto& kind = dragon.Definition;
        if (!kind || (least && (kind->m_locKey_Chain != least->m_locKey_Chain ||
                                kind->ChainPosition < least->ChainPosition)))
            return;
        if (!found || kind->ChainPosition < found->Definition->ChainPosition) found = dragon;
    }
};
bool CanWork(MonsterStateID state) {
    using Is = MonsterStateID;
    return state != Is::Sleep && state != Is::Farming && state != Is::Temp && state != Is::WaitFarming &&
           state != Is::InEggStorage;
}
}  // namespace

std::optional<MonsterInfo> Monster::GetWorkMonsterByVezName(const std::string& name) {
    LowestDragon lowest{MatchObjectDefinition::Find(name)};
    for (const Ref<Monster>& dragon : S().Monsters)
        if (dragon && dragon->Idle() && !dragon->AwayFromHome() && CanWork(dragon->MonsterState))
            lowest.Look(dragon->CreateMonsterInfo());
    if (lowest.found) return lowest.found;
    for (const auto& dragon : S().InActiveMonsters)
        if (CanWork(dragon.value.StateID)) lowest.Look(dragon.value);
    return lowest.found;
}
std::optional<MonsterInfo> Monster::GetSleptMonsterInfo(const std::string& name) {
    LowestDragon lowest{MatchObjectDefinition::Find(name)};
    for (const auto& dragon : S().InActiveMonsters)
        if (dragon.value.StateID == MonsterStateID::Sleep) lowest.Look(dragon.value);
    return lowest.found;
}

// ---- The best ----

std::array<std::string, 3> Monster::SetBestDragons() {
    std::vector<Ptr<MatchObjectDefinition>> all;
    for (const Ref<Monster>& dragon : S().Monsters)
        if (dragon) all.push_back(dragon->Definition);
    for (const auto& dragon : S().InActiveMonsters)
        if (dragon.value.Definition) all.push_back(dragon.value.Definition);
    std::ranges::stable_sort(all, [](auto& a, auto& b) { return a->DragonPower > b->DragonPower; });
    std::array<std::string, 3> best;
    for (size_t i = 0; i < best.size() && i < all.size(); ++i) best[i] = all[i]->PrefabName;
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
