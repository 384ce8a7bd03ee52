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

/// One entry of a loot table: an object or another table, and how likely it is.
struct LootItemChancePair {
    std::string m_objectDefinitionID;  // empty for a table
    std::string m_subLootTableName;
    float m_dropChance = 1;

    /// A table when there is one of that name already.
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
/// tried in their order; when none succeeds, it gives the default.
///
/// Any object's name may stand where a table's is expected: it names the table that gives that object.
class LootTable {
public:
    /// "#LevelLoot_Chest" stands for the "Chest" table of the level being played; on the map, of the camp.
    static constexpr std::string_view k_LEVEL_LOOT_PREFIX = "#LevelLoot_";
    static constexpr const char* k_LOOT_FOR_HOME_EGG_PROXY_BELOW_MIN_DP = "Loot_HomeEggProxyBelowMinDP";

    static void LoadLootTables();
    static void Register();
    static bool Exists(const std::string& name) { return S().LootTables.ContainsKey(name); }
    /// Keeps the table that is there already, if any.
    static void RegisterLootGroup(const std::string& id);
    static Ptr<LootTable> GetLoot_CreateIfNecessary(const std::string& name);
    static void CleanUp() { S().LootTables.Clear(); }

    // ---- Rolling it. An empty name means nothing ----
    std::string DropPrefab();
    std::string GetDefaultLootPrefab();
    /// All that one use of a loot group gives. Of other tables one of everything.
    List<std::string> GetAllLoots();
    /// Any of these, all as likely; empty for an empty name.
    static std::string DrawEvenly(const std::string& name);
    /// The entries, then the default.
    List<LootItemChancePair> GetAllLootPairs();
    Ptr<LootAdsDefinition> GetLootAdsDefinition() const;
    bool IsSingetonLoot() const { return m_lootTable.IsEmpty(); }
    std::string ToString();

    // ---- Rolling it and making the object. None for nothing and for want of room ----
    /// The caller places it.
    Ref<DrawnObject> Drop(CreateReason reason);
    Ref<DrawnObject> TryDrop_CheckFreeCells(CreateReason reason);
    Ref<DrawnObject> TryDropWithinRadius(Ref<DrawnObject> originator, int cellRadius, bool useSwoop);
    /// What finds no room on a full board goes into loot orbs.
    void TryDropWithinRadiusMultiple(Ref<DrawnObject> originator, int cellRadius, bool useSwoop);
    static Ref<DrawnObject> CreateDropObject(const std::string& prefabName, Ref<DrawnObject> originator,
                                             int cellRadius, bool useSwoop, bool useOrb);
    /// Anywhere on the board, for things of one cell.
    static Ref<DrawnObject> TryDropRandom(Ref<DrawnObject> originator, const std::string& prefabName,
                                          bool useSwoop, const Callback<bool(Ref<Cell>)>& filter);

    std::string m_name;
    std::optional<LootItemChancePair> m_defaultDrop;
    List<LootItemChancePair> m_lootTable;
    bool IsNewLoot = false;  // it gives what the loot group of its name draws

private:
    struct Statics {
        UberDictionary<std::string, std::shared_ptr<LootTable>> LootTables{"LootTables", "LootTable.cs"};
        int rollDepth = 0;
    };
    static Statics& S() { return Static<Statics>(); }
    static void Keep(std::shared_ptr<LootTable> table);
    void RefreshLevelLoot();

    bool m_isLevelLoot = false;
    std::string m_levelLootSuffix, m_valuesCachedForLevelID;
};
