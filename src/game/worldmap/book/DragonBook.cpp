#include "worldmap/book/DragonBook.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "text/LanguageManager.h"
#include "text/ScriptLocalization.h"
#include "worldmap/book/DragonBookController.h"
#include "worldmap/book/DragonBookView.h"

using MergeInfo = DragonBookItem::MergeInfo;

namespace {
bool HasEnough(MergeInfo merge, bool isThreeEnough) {
    return merge == MergeInfo::Merge5 || (merge == MergeInfo::Merge3 && isThreeEnough);
}
bool IsFree(const Ref<DrawnObject>& object) {
    return object && object->IsMergeableFromDragonBookUI();
}

/// The record stores breeds without the category of their terms.
std::string SavedName(std::string_view breedId) {
    constexpr std::string_view k_category = "Obj/";
    return std::string(breedId.starts_with(k_category) ? breedId.substr(k_category.size()) : breedId);
}
}  // namespace

// ---- What the player owns ----

bool DragonBookItem::IsDragon() const {
    return kind->IsAMonsterDef();
}
MonsterInfo DragonBookItem::Dragon() const {
    if (const MonsterInfo* inside = Monster::S().InActiveMonsters.Find(guid)) return *inside;
    const Ref<DrawnObject>* object = DrawnObject::Here().GuidMap.TryGetValue(guid);
    Ref<Monster> dragon = object && *object ? (*object)->AsMonster() : nullptr;
    return dragon ? dragon->CreateMonsterInfo() : MonsterInfo();
}
bool DragonBookItem::IsFarming() const {
    const MonsterInfo* inside = Monster::S().InActiveMonsters.Find(guid);
    return inside && inside->StateID == MonsterStateID::Farming;
}
bool DragonBookItem::IsAvailable() const {
    if (!kind->MatchRecipe) return false;
    if (IsStored()) return EggStorageMgr::GetInstance().eggStorageSetting.MergeInBook;
    if (const MonsterInfo* inside = Monster::S().InActiveMonsters.Find(guid)) return inside->CanMerge();
    const Ref<DrawnObject>* object = DrawnObject::Here().GuidMap.TryGetValue(guid);
    return object && IsFree(*object);
}
bool DragonBookItem::CanMerge() const {
    bool isThreeEnough = !GameSettings::S().PreferDragonMerge5 || DragonBookView::S().ShowMerge3Btn;
    return HasEnough(merge, isThreeEnough) && IsAvailable();
}

// ---- A breed ----

std::string DragonBookTab::breedName() const {
    return ScriptLocalization::Get(breed.shortNameKey);
}
int DragonBookTab::DragonPower() const {
    int power = 0;
    for (const DragonBookItem& item : items) power += item.kind->DragonPower;
    return power;
}
bool DragonBookTab::CanMerge() const {
    return std::ranges::any_of(items.Items(), [](const DragonBookItem& item) {
        return HasEnough(item.merge, !GameSettings::S().PreferDragonMerge5);
    });
}

std::vector<int> DragonBookTab::GetCountPerLevel() const {
    std::vector<int> counts(11);
    for (const DragonBookItem& item : items) {
        int tier = item.kind->ItemLevel - !item.IsDragon();
        if (tier >= 0 && tier < int(counts.size()))
            ++counts[size_t(tier)];
        else
            LogError("Dragon level is higner then expected. Increase array size.");
    }
    return counts;
}

// ---- The book ----

List<MonsterInfo> DragonBook::GetAllObjsInfo(bool skipDead) {
    List<MonsterInfo> all;
    for (const Ref<Monster>& dragon : Monster::S().Monsters)
        if (dragon) all.Add(dragon->CreateMonsterInfo());
    for (const auto& dragon : Monster::S().InActiveMonsters) all.Add(dragon.value);
    if (const auto* eggs = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::Eggs))
        for (const Ref<DrawnObject>& egg : *eggs)
            if (egg && !(skipDead && egg->Dead()))
                all.Add({.Guid = egg->Guid(), .Definition = egg->Definition});
    all.AddRange(GetStored());
    return all;
}

List<MonsterInfo> DragonBook::GetStored() {
    List<MonsterInfo> stored;
    if (!Game::InHomeCampArea()) return stored;
    int cell = 0;
    for (Ptr<MatchObjectDefinition> egg : EggStorageMgr::GetInstance().StorageData.EggsInStorage) {
        if (egg) stored.Add({.Guid = ~uint64_t(cell), .Definition = egg});
        ++cell;
    }
    return stored;
}

std::string DragonBook::GetEggPrefab(std::string_view breedId) {
    DiscoveryChain* chain = DiscoveryChain::S().DiscoveryChains[LanguageManager::GetEnglish(breedId)];
    return chain && chain->Chain[0] ? std::string(chain->Chain[0]->PrefabName) : std::string();
}

SaveData_DragonBook DragonBook::FirstRecord() {
    SaveData_DragonBook record;
    for (const DragonBreed& breed : DragonBreedLoader::S().breeds)
        if (DiscoveryChain::IsDiscoveredBreed(breed.id)) record.seenBreeds.push_back(SavedName(breed.id));
    for (const MonsterInfo& info : GetAllObjsInfo(false)) {
        std::string breedId = SavedName(info.Definition->m_locKey_Chain);
        if (!breedId.empty() && !std::ranges::count(record.discoveredBreeds, breedId))
            record.discoveredBreeds.push_back(breedId);
    }
    return record;
}

DragonBook::DragonBook(SaveData_DragonBook saved) : m_saved(std::move(saved)) {
    for (const DragonBreed& breed : DragonBreedLoader::S().breeds)
        m_breeds.Add({breed, std::ranges::count(m_saved.discoveredBreeds, SavedName(breed.id)) > 0,
                      std::ranges::count(m_saved.seenBreeds, SavedName(breed.id)) > 0});
    for (const MonsterInfo& info : GetAllObjsInfo(true)) Add(info);
    SortBreeds();
}

void DragonBook::SetSeen(DragonBookTab& tab) {
    if (std::exchange(tab.isSeen, true)) return;
    m_saved.seenBreeds.push_back(SavedName(tab.breed.id));
    m_isChanged = true;
}

void DragonBook::SortBreeds() {
    m_breeds.Sort([](const DragonBookTab& a, const DragonBookTab& b) {
        return std::tuple(!a.isDiscovered, a.breed.sortOrder) <
               std::tuple(!b.isDiscovered, b.breed.sortOrder);
    });
}

Ptr<DragonBookTab> DragonBook::GetBreed(std::string_view breedId) {
    for (DragonBookTab& tab : m_breeds.Items())
        if (tab.breed.id == breedId) return &tab;
    return nullptr;
}
Ptr<DragonBookItem> DragonBook::GetItem(uint64_t guid) {
    for (DragonBookTab& tab : m_breeds.Items())
        for (DragonBookItem& item : tab.items.Items())
            if (item.guid == guid) return &item;
    return nullptr;
}

void DragonBook::Add(const MonsterInfo& info) {
    Ptr<DragonBookTab> tab = info.Definition ? GetBreed(info.Definition->m_locKey_Chain) : nullptr;
    if (!tab) return;
    int place = tab->items.FindIndex([&](const DragonBookItem& item) {
        return item.kind->ChainPosition > info.Definition->ChainPosition;
    });
    tab->items.Insert(place < 0 ? tab->items.Count() : place, {info.Guid, info.Definition});
    if (std::exchange(tab->isDiscovered, true)) return;
    m_saved.discoveredBreeds.push_back(SavedName(tab->breed.id));
    m_isChanged = true;
}

bool DragonBook::AddObj(Ref<DrawnObject> object) {
    Ref<Monster> dragon = object->AsMonster();
    if (!dragon && !object->HasCategory(CategoryID::Eggs)) return false;
    if (object->Dead() || (dragon && dragon->FromHouse)) return false;
    if (GetItem(object->Guid())) {
        LogWarning("Duplicate item in dragon book: " + std::to_string(object->Guid()) + "=" +
                   object->Definition->PrefabName);
        return false;
    }
    Add({.Guid = object->Guid(), .Definition = object->Definition});
    SortBreeds();
    return bool(GetItem(object->Guid()));
}

void DragonBook::RemoveObj(Ref<DrawnObject> object) {
    if (object->m_deathReason == DeathReasonID::ToHouse) return;
    if (Ptr<DragonBookTab> tab = GetBreed(object->Definition->m_locKey_Chain))
        tab->items.RemoveAll([&](const DragonBookItem& item) { return item.guid == object->Guid(); });
}

void DragonBook::UpdateStored() {
    for (DragonBookTab& tab : m_breeds.Items()) tab.items.RemoveAll(std::mem_fn(&DragonBookItem::IsStored));
    for (const MonsterInfo& egg : GetStored()) Add(egg);
    SortBreeds();
}

void DragonBook::UpdateMerges() {
    for (DragonBookTab& tab : m_breeds.Items()) {
        Map<Ptr<MatchObjectDefinition>, int> counts;
        for (const DragonBookItem& item : tab.items) counts.GetOrAdd(item.kind) += item.IsAvailable();
        for (DragonBookItem& item : tab.items.Items()) {
            int count = counts.Get(item.kind);
            item.merge = count >= 5 ? MergeInfo::Merge5 : count >= 3 ? MergeInfo::Merge3 : MergeInfo::None;
        }
    }
}
