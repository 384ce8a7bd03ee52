#include "loot/LootBundle.h"

#include <algorithm>

#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

using Kind = Ptr<MatchObjectDefinition>;

namespace {
/// Doesn't report anything: a bundle may contain unknown things.
Kind KindOf(const std::string& prefabName) {
    const auto* kind = MatchObjectDefinition::S().Definitions.TryGetValue(prefabName);
    return kind ? *kind : nullptr;
}
int CompareItems(const std::string& a, const std::string& b) {
    Kind first = KindOf(a), second = KindOf(b);
    if (first && second) return MatchObjectDefinition::Sort(*first, *second);
    return int(bool(second)) - int(bool(first));
}
}  // namespace

// ---- Filling ----

void LootBundle::InitFromSaveData(const SaveData_LootBundle& record) {
    for (const std::string& name : record.m_lootPrefabNames) AddLoot(name);
    for (const SaveData_DrawnObject& object : record.m_instanceLoot) AddLoot(object);
    Sorted = record.m_sorted;
}
SaveData_LootBundle LootBundle::GetSaveDataObject() const {
    return {
        .m_lootPrefabNames = PrefabLoot.Items(), .m_instanceLoot = InstanceLoot.Items(), .m_sorted = Sorted};
}

void LootBundle::AddLoot(const std::string& prefabName) {
    bool isLevelEgg = prefabName == Globals::k_LEVEL_EGG && Board::Exists();
    if (Kind egg = isLevelEgg ? DrawnObject::ChooseLevelEgg() : nullptr) return AddLoot(egg->PrefabName);
    Kind kind = KindOf(prefabName);
    if (kind && kind->DisallowAsPrefabLoot)
        AddLoot(DrawnObject::Create_SaveData(kind, CreateReason::OrbIcon));
    else
        PrefabLoot.Add(prefabName);
}
void LootBundle::AddLoot(const std::string& prefabName, int count) {
    for (; count > 0; --count) AddLoot(prefabName);
}
/// A thing without a kind could never come out, and would block those behind it.
void LootBundle::AddLoot(const SaveData_DrawnObject& object) {
    if (object.m_prefabName.empty())
        ReportFault("LootBundle::AddLoot() got passed a solo SaveData_DrawnObject that is null.");
    else
        InstanceLoot.Add(object);
}
void LootBundle::AddLoot(const LootBundle& other) {
    for (const std::string& name : other.PrefabLoot) AddLoot(name);
    InstanceLoot.AddRange(other.InstanceLoot);
}
void LootBundle::AddLoot(const LootListDefinition& list) {
    for (const ItemAmountPair& item : list.Items) {
        if (item.ItemID.empty())
            ReportFault("Error trying to add loot from LootListDefinition into a LootBundle.");
        else
            AddLoot(item.ItemID, item.Count);
    }
}
void LootBundle::AddLoot(LootTable& table, int rolls) {
    for (; rolls > 0; --rolls)
        if (std::string name = table.DropPrefab(); !name.empty()) AddLoot(name);
}
void LootBundle::Merge(const LootBundle& other) {
    PrefabLoot.AddRange(other.PrefabLoot);
    InstanceLoot.AddRange(other.InstanceLoot);
}
void LootBundle::Clear() {
    PrefabLoot.Clear();
    InstanceLoot.Clear();
}

// ---- Questions ----

std::string LootBundle::NameAt(int index) const {
    return index < PrefabLoot.Count() ? PrefabLoot[index]
                                      : InstanceLoot[index - PrefabLoot.Count()].m_prefabName;
}
std::string LootBundle::GetPrefabNameAtIndex(int index) const {
    if (index < 0 || index >= Count()) {
        ReportFault("Index out of range in LootBundle.GetPrefabAtIndex() with index: " +
                    std::to_string(index) + " when max index allowed is " + std::to_string(Count() - 1));
        index = 0;
    }
    return HasLoot() ? NameAt(index) : std::string();
}

LootBundle::Best LootBundle::QueryHighestLvPrefabIndex() const {
    Best best;
    int bestLevel = 0;
    for (int i = 0; i < Count(); ++i) {
        Kind kind = KindOf(NameAt(i));
        if (!kind) continue;
        RarityID rarity = kind->Rarity ? kind->Rarity->Rareness : RarityID::Common;
        if (rarity < best.rarity || (rarity == best.rarity && kind->ItemLevel <= bestLevel)) continue;
        best = {rarity, i};
        bestLevel = kind->ItemLevel;
    }
    return best;
}

template <class Test>
Kind LootBundle::FindKind(Test test) const {
    for (int i = 0; i < Count(); ++i)
        if (Kind kind = KindOf(NameAt(i)); kind && test(*kind)) return kind;
    return nullptr;
}
bool LootBundle::NeedSellConfirm() const {
    return Count() > 4 || QueryHighestLvPrefabIndex().rarity > RarityID::Rare;
}
bool LootBundle::NeedConfirm() const {
    return bool(FindKind([](const MatchObjectDefinition& kind) { return !kind.DontNeedConfirm; }));
}
Kind LootBundle::CheckContentsFor_Category_AndGetDef(CategoryID category) const {
    return FindKind([&](const MatchObjectDefinition& kind) { return kind.HasCategory(category); });
}
Kind LootBundle::CheckContentsFor_Tier2Nest_AndGetDef() const {
    return FindKind([](const MatchObjectDefinition& kind) {
        return kind.HasCategory(CategoryID::Nests) && kind.ItemLevel == 6;
    });
}

int LootBundle::GetSellValueOfLoot() const {
    int value = 0;
    for (int i = 0; i < Count(); ++i) {
        Kind kind = KindOf(NameAt(i));
        if (!kind) continue;
        value += kind->HasCategory(CategoryID::Coins) ? ToInt(kind->Strength)
                                                      : kind->GetSellValue(Game::InAnEventArea());
    }
    return value;
}

List<std::string> LootBundle::GetAllItems() const {
    List<std::string> all = PrefabLoot;
    for (const SaveData_DrawnObject& object : InstanceLoot)
        if (KindOf(object.m_prefabName)) all.Add(object.m_prefabName);
    if (Sorted)
        std::stable_sort(all.Items().begin(), all.Items().end(),
                         [](const std::string& a, const std::string& b) { return CompareItems(a, b) < 0; });
    return all;
}

bool LootBundle::CanBeAdd2Machine() const {
    return Count() == 1 && !NameAt(0).starts_with("Life_Particle_");
}

int LootBundle::CompareSingle(Ptr<const LootBundle> a, Ptr<const LootBundle> b) {
    if (a == b) return 0;
    if (!a || !b) return a ? -1 : 1;
    List<std::string> first = a->GetAllItems(), second = b->GetAllItems();
    if (first.IsEmpty() || second.IsEmpty()) return int(first.IsEmpty()) - int(second.IsEmpty());
    return CompareItems(first.First(), second.First());
}

// ---- Taking out. What fails to be made stays ----

Ref<DrawnObject> LootBundle::TakePrefab(int index, CreateReason reason) {
    Ref<DrawnObject> object = DrawnObject::Create(PrefabLoot[index], reason);
    if (object) PrefabLoot.RemoveAt(index);
    return object;
}
Ref<DrawnObject> LootBundle::TakeInstance(int index) {
    Ref<DrawnObject> object = DrawnObject::LoadFromSave_Entity(InstanceLoot[index], true);
    if (object) InstanceLoot.RemoveAt(index);
    return object;
}

Ref<DrawnObject> LootBundle::TryDrop_CheckFreeCells() {
    if (!HasLoot()) return nullptr;
    Kind next = KindOf(NameAt(0));
    if (!next || Board::Instance()->BoardTooFullFor(next)) return nullptr;
    return HasPrefabLoot() ? TakePrefab(0, CreateReason::FromOrb) : TakeInstance(0);
}

Ref<DrawnObject> LootBundle::TryDropOne_CheckFreeCells(const std::string& prefabName) {
    if (Board::Instance()->BoardTooFullFor(prefabName)) return nullptr;
    for (int i = 0; i < InstanceLoot.Count(); ++i)
        if (InstanceLoot[i].m_prefabName == prefabName) return TakeInstance(i);
    int index = PrefabLoot.IndexOf(prefabName);
    return index < 0 ? nullptr : TakePrefab(index, CreateReason::FromOrb);
}

Ref<DrawnObject> LootBundle::DropPrefabLoot() {
    if (!HasPrefabLoot() || PrefabLoot.First().empty()) return nullptr;
    return TakePrefab(0, CreateReason::Default);
}
