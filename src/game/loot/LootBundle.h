#pragma once
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"
#include "objects/merge/Rarity.h"
#include "save/records/ObjectRecords.h"

class DrawnObject;
class LootTable;
class MatchObjectDefinition;
enum class CategoryID : int;
enum class CreateReason : int;
struct LootListDefinition;

/// The contents of an object: first kinds, which are created when they come out, then objects with their
/// state. It only creates them; the caller places them.
class LootBundle : public Object {
public:
    LootBundle() = default;
    explicit LootBundle(const SaveData_LootBundle& record) { InitFromSaveData(record); }
    void InitFromSaveData(const SaveData_LootBundle& record);
    SaveData_LootBundle GetSaveDataObject() const;

    List<std::string> PrefabLoot;
    List<SaveData_DrawnObject> InstanceLoot;
    bool IsLevelReward = false;  // opening it counts as claiming a reward
    bool Sorted = false;         // `GetAllItems` uses the order of loot lists
    Event<> OnChanged;           // raised by code that takes out things which the player can see
    void TriggerChanged() { OnChanged.CallEach("OnChanged"); }

    // ---- Filling ----
    /// Some kinds need a state from the start, and are added as objects.
    void AddLoot(const std::string& prefabName);
    void AddLoot(const std::string& prefabName, int count);
    void AddLoot(const SaveData_DrawnObject& object);
    void AddLoot(const LootBundle& other);
    void AddLoot(const LootListDefinition& list);
    void AddLoot(LootTable& table, int rolls);
    /// Copies everything without checking the kinds.
    void Merge(const LootBundle& other);
    void Clear();
    void Sort() { Sorted = true; }

    // ---- Questions. Positions count the kinds, then the objects ----
    int Count() const { return PrefabLoot.Count() + InstanceLoot.Count(); }
    bool HasLoot() const { return Count() > 0; }
    bool HasPrefabLoot() const { return !PrefabLoot.IsEmpty(); }
    bool HasInstanceLoot() const { return !InstanceLoot.IsEmpty(); }
    std::string GetPrefabNameAtIndex(int index) const;
    struct Best {
        RarityID rarity = RarityID::Common;
        int index = 0;
    };
    /// The rarest one; among equals, the one with the highest level.
    Best QueryHighestLvPrefabIndex() const;
    bool NeedSellConfirm() const;
    bool NeedConfirm() const;
    int GetSellValueOfLoot() const;
    Ptr<MatchObjectDefinition> CheckContentsFor_Category_AndGetDef(CategoryID category) const;
    bool CheckContentsFor_Category(CategoryID category) const {
        return bool(CheckContentsFor_Category_AndGetDef(category));
    }
    Ptr<MatchObjectDefinition> CheckContentsFor_Tier2Nest_AndGetDef() const;
    bool CheckContentsFor_Tier2Nest() const { return bool(CheckContentsFor_Tier2Nest_AndGetDef()); }
    List<std::string> GetAllItems() const;
    bool CanBeAdd2Machine() const;
    /// Orders bundles by their first item; empty ones come last.
    static int CompareSingle(Ptr<const LootBundle> a, Ptr<const LootBundle> b);

    // ---- Taking out. None, and no change, if there is no room or the thing can't be created ----
    Ref<DrawnObject> TryDrop_CheckFreeCells();
    Ref<DrawnObject> TryDropOne_CheckFreeCells(const std::string& prefabName);
    /// The next kind, even if the board is full.
    Ref<DrawnObject> DropPrefabLoot();

private:
    std::string NameAt(int index) const;
    template <class Test>
    Ptr<MatchObjectDefinition> FindKind(Test test) const;
    Ref<DrawnObject> TakePrefab(int index, CreateReason reason);
    Ref<DrawnObject> TakeInstance(int index);
};
