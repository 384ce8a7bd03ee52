#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"
#include "engine/core/Static.h"
#include "foundation/UberDictionary.h"

class Cell;
class DrawnObject;
class LootTable;
enum class CreateReason : int;
struct LootAdsDefinition;

/// One entry of a loot table: an object or another table, and its chance.
struct LootItemChancePair {
    std::string m_objectDefinitionID;  // empty for a table
    std::string m_subLootTableName;
    float m_dropChance = 1;

    /// It is a table if one with that name already exists.
    static LootItemChancePair Create(const std::string& entry, float chance);
    static LootItemChancePair CreateGuaranteedDrop(const std::string& entry) { return Create(entry, 1); }
    Ptr<LootTable> m_subLootTable() const;
    bool TryDrop() const;
    std::string GetPrefabName() const;
    std::string GetDefaultPrefab() const;
    float DropChanceModifiedByABTest() const;
    std::string ToString() const;
};

/// What something gives: a merge with a chance, a tap, a harvest, a death, a level's reward. Its entries are
/// tried in order; if none succeeds, it gives the default.
///
/// An object's name can be used wherever a table's is expected: it means the table that gives that object.
class LootTable {
public:
    /// "#LevelLoot_Chest" means the "Chest" table of the current level, or on the map, of the camp.
    static constexpr std::string_view k_LEVEL_LOOT_PREFIX = "#LevelLoot_";
    static constexpr const char* k_LOOT_FOR_HOME_EGG_PROXY_BELOW_MIN_DP = "Loot_HomeEggProxyBelowMinDP";

    static void LoadLootTables();
    static void Register();
    static bool Exists(const std::string& name) { return S().LootTables.ContainsKey(name); }
    /// Keeps an existing table.
    static void RegisterLootGroup(const std::string& id);
    static Ptr<LootTable> GetLoot_CreateIfNecessary(const std::string& name);
    static void CleanUp() { S().LootTables.Clear(); }

    // ---- Rolling it. An empty name means no loot ----
    std::string DropPrefab();
    std::string GetDefaultLootPrefab();
    /// Everything that one use of a loot group gives. For other tables, one of each thing.
    List<std::string> GetAllLoots();
    /// Any of these, with equal chances; empty for an empty name.
    static std::string DrawEvenly(const std::string& name);
    /// The entries, then the default.
    List<LootItemChancePair> GetAllLootPairs();
    Ptr<LootAdsDefinition> GetLootAdsDefinition() const;
    bool IsSingetonLoot() const { return m_lootTable.IsEmpty(); }
    std::string ToString();

    // ---- Rolling it and creating the object. None if there is no loot, or no room ----
    /// The caller places it.
    Ref<DrawnObject> Drop(CreateReason reason);
    Ref<DrawnObject> TryDrop_CheckFreeCells(CreateReason reason);
    Ref<DrawnObject> TryDropWithinRadius(Ref<DrawnObject> originator, int cellRadius, bool useSwoop);
    /// On a full board, things go into loot orbs.
    void TryDropWithinRadiusMultiple(Ref<DrawnObject> originator, int cellRadius, bool useSwoop);
    static Ref<DrawnObject> CreateDropObject(const std::string& prefabName, Ref<DrawnObject> originator,
                                             int cellRadius, bool useSwoop, bool useOrb);
    /// Anywhere on the board, for things that cover one cell.
    static Ref<DrawnObject> TryDropRandom(Ref<DrawnObject> originator, const std::string& prefabName,
                                          bool useSwoop, const Callback<bool(Ref<Cell>)>& filter);

    std::string m_name;
    std::optional<LootItemChancePair> m_defaultDrop;
    List<LootItemChancePair> m_lootTable;
    bool IsNewLoot = false;  // gives what the loot group with its name draws

private:
    struct Statics {
        UberDictionary<std::string, std::shared_ptr<LootTable>> LootTables{"LootTables", "LootTable.cs"};
        int rollDepth = 0;
    };
    static Statics& S() { return Static<Statics>(); }
    static void Keep(const std::shared_ptr<LootTable>& table);
    void RefreshLevelLoot();

    bool m_isLevelLoot = false;
    std::string m_levelLootSuffix, m_valuesCachedForLevelID;
};
