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

/// What an object holds: kinds, which are made when they come out, then objects with their state. It only
/// makes them; who opens it places them.
class LootBundle : public Object {
public:
    LootBundle() = default;
    explicit LootBundle(const SaveData_LootBundle& record) { InitFromSaveData(record); }
    void InitFromSaveData(const SaveData_LootBundle& record);
    SaveData_LootBundle GetSaveDataObject() const;

    List<std::string> PrefabLoot;
    List<SaveData_DrawnObject> InstanceLoot;
    bool IsLevelReward = false;  // its opening counts as a claimed reward
    bool Sorted = false;         // `GetAllItems` answers in the order of lists of loot
    Event<> OnChanged;           // raised by who takes things out of what the player sees
    void TriggerChanged() { OnChanged.CallEach("OnChanged"); }

    // ---- Filling ----
    /// Some kinds need a state from the start: they go in as objects.
    void AddLoot(const std::string& prefabName);
    void AddLoot(const std::string& prefabName, int count);
    void AddLoot(const SaveData_DrawnObject& object);
    void AddLoot(const LootBundle& other);
    void AddLoot(const LootListDefinition& list);
    void AddLoot(LootTable& table, int rolls);
    /// As it is, without a look at the kinds.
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
    /// The rarest; of several the one of the highest level.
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
    /// Orders bundles by their first items; none comes last.
    static int CompareSingle(Ptr<const LootBundle> a, Ptr<const LootBundle> b);

    // ---- Taking out. None, and all stays as it is, for want of room and for what can't be made ----
    Ref<DrawnObject> TryDrop_CheckFreeCells();
    Ref<DrawnObject> TryDropOne_CheckFreeCells(const std::string& prefabName);
    /// The next kind, even on a full board.
    Ref<DrawnObject> DropPrefabLoot();

private:
    std::string NameAt(int index) const;
    template <class Test>
    Ptr<MatchObjectDefinition> FindKind(Test test) const;
    Ref<DrawnObject> TakePrefab(int index, CreateReason reason);
    Ref<DrawnObject> TakeInstance(int index);
};
