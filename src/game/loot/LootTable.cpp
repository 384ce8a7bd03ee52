#include "loot/LootTable.h"

#include <fmt/format.h>

#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/objects/Globals.h"
#include "data/RowReader.h"
#include "devtools/DebugPrint.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "loot/LootAdsDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"

// ---- Entries ----

LootItemChancePair LootItemChancePair::Create(const std::string& entry, float chance) {
    bool isTable = LootTable::Exists(entry) || entry.starts_with(LootTable::k_LEVEL_LOOT_PREFIX);
    return isTable ? LootItemChancePair{"", entry, chance} : LootItemChancePair{entry, "", chance};
}
Ptr<LootTable> LootItemChancePair::m_subLootTable() const {
    return Globals::TryGetLoot(m_subLootTableName);
}
float LootItemChancePair::DropChanceModifiedByABTest() const {
    const auto* kind = MatchObjectDefinition::S().Definitions.TryGetValue(m_objectDefinitionID);
    bool isTested = kind && (*kind)->HasCategory(CategoryID::DropTest);
    return isTested ? m_dropChance * FablecrestAppConfig::LOCKED_CHEST_FREQUENCY_MULTIPLIER() : m_dropChance;
}
bool LootItemChancePair::TryDrop() const {
    return Globals::Chance(DropChanceModifiedByABTest());
}
std::string LootItemChancePair::ToString() const {
    Ptr<LootTable> table = m_subLootTable();
    return fmt::format("({} @ {})", table ? table->ToString() : m_objectDefinitionID,
                       DropChanceModifiedByABTest());
}

namespace {
std::string ReportNothing(const LootItemChancePair& entry) {
    ReportFault("LootItemChancePair had no prefab or sub loot table set. Both were null. In: " +
                entry.ToString());
    return {};
}
}  // namespace

std::string LootItemChancePair::GetPrefabName() const {
    if (!m_objectDefinitionID.empty()) return m_objectDefinitionID;
    Ptr<LootTable> table = m_subLootTable();
    return table ? table->DropPrefab() : ReportNothing(*this);
}
std::string LootItemChancePair::GetDefaultPrefab() const {
    if (!m_objectDefinitionID.empty()) return m_objectDefinitionID;
    Ptr<LootTable> table = m_subLootTable();
    return table ? table->GetDefaultLootPrefab() : ReportNothing(*this);
}

// ---- All tables ----

void LootTable::Keep(const std::shared_ptr<LootTable>& table) {
    DebugPrint(&DEBUG::PrintLootTables, "Created Loot: {0}", table->m_name);
    S().LootTables.Add(table->m_name, table);
}

namespace {
struct Row {
    std::string name;
    LootTableName fallback;
    std::array<LootTableName, 5> items;  // only up to the first empty one
    std::array<float, 5> chances{};

    static void Describe(Fields<Row>& fields) {
        fields.Add("Loot Table Name", &Row::name).Add("Default Item", &Row::fallback);
        fields.AddEach("Item #", &Row::items).AddEach("Chance #", &Row::chances);
    }
};
}  // namespace

void LootTable::Register() {
    RegisterTable<Row>(ExcelTextDatabase::kLootTable);
    LoadScript::Read(LoadScriptID::LootTables, &LoadLootTables);
}

void LootTable::LoadLootTables() {
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kLootTable)) {
        auto row = ReadRow<Row>(cells);
        if (row.name.empty()) continue;
        auto table = std::make_shared<LootTable>();
        table->m_name = row.name;
        table->m_defaultDrop = LootItemChancePair::CreateGuaranteedDrop(row.fallback);
        for (size_t i = 0; i < row.items.size() && !row.items[i].empty(); ++i)
            table->m_lootTable.Add(LootItemChancePair::Create(row.items[i], row.chances[i]));
        if (Exists(row.name))
            ReportFault("ERROR: Found two Loot Tables with the same Name! --> [" + row.name + "]");
        else
            Keep(table);
    }
}

void LootTable::RegisterLootGroup(const std::string& id) {
    if (Exists(id)) return;
    auto table = std::make_shared<LootTable>();
    table->m_name = id;
    table->IsNewLoot = true;
    S().LootTables.Add(id, table);
}

Ptr<LootTable> LootTable::GetLoot_CreateIfNecessary(const std::string& name) {
    if (!Exists(name)) {
        auto table = std::make_shared<LootTable>();
        table->m_name = name;
        table->m_isLevelLoot = name.starts_with(k_LEVEL_LOOT_PREFIX);
        if (table->m_isLevelLoot)
            table->m_levelLootSuffix = name.substr(k_LEVEL_LOOT_PREFIX.size());
        else
            table->m_defaultDrop = LootItemChancePair{name};
        Keep(table);
    }
    return S().LootTables[name].get();
}

// ---- Rolls ----

namespace {
/// Tables may refer to other tables, but never back to themselves.
class RollDepth {
public:
    RollDepth(int& depth, const std::string& table) : m_depth(depth) {
        if (++m_depth > k_deepest) ReportFault("A loot table leads back to itself: " + table);
    }
    ~RollDepth() { --m_depth; }
    bool IsTooDeep() const { return m_depth > k_deepest; }

private:
    static constexpr int k_deepest = 32;
    int& m_depth;
};
}  // namespace

void LootTable::RefreshLevelLoot() {
    if (!m_isLevelLoot) return;
    const Shared<Level>& played = Game::S().CurrentLevel;
    const LevelData* level =
        played ? &played->Data : ConfigMgr::Instance()->GetLevels().Get(Globals::k_homeLevelID);
    const std::string& id = played ? played->ID : Globals::k_homeLevelID;
    if (!level || m_valuesCachedForLevelID == id) return;
    m_valuesCachedForLevelID = id;
    std::string name = level->LevelLootPrefix + m_levelLootSuffix;
    m_lootTable = {};
    m_defaultDrop.reset();
    if (!Exists(name)) return ReportFault("Could not find level loot table with ID: " + name);
    const LootTable& table = *S().LootTables[name];
    m_lootTable = table.m_lootTable;
    m_defaultDrop = table.m_defaultDrop;
    m_name = table.m_name;
}

std::string LootTable::DropPrefab() {
    RollDepth depth(S().rollDepth, m_name);
    if (depth.IsTooDeep()) return {};
    if (IsNewLoot) {
        Ptr<LootAdsDefinition> group = GetLootAdsDefinition();
        auto drawn = group ? group->Prob() : LootAdsDefinition::Drawn{};
        return drawn && !drawn->IsEmpty() ? (*drawn->begin()).key : std::string();
    }
    RefreshLevelLoot();
    for (const LootItemChancePair& entry : m_lootTable)
        if (entry.TryDrop()) return entry.GetPrefabName();
    return m_defaultDrop ? m_defaultDrop->GetPrefabName() : std::string();
}

std::string LootTable::GetDefaultLootPrefab() {
    if (IsNewLoot) return DropPrefab();
    RollDepth depth(S().rollDepth, m_name);
    RefreshLevelLoot();
    return m_defaultDrop && !depth.IsTooDeep() ? m_defaultDrop->GetDefaultPrefab() : std::string();
}

List<std::string> LootTable::GetAllLoots() {
    List<std::string> all;
    if (IsNewLoot) {
        Ptr<LootAdsDefinition> group = GetLootAdsDefinition();
        if (auto drawn = group ? group->Prob() : LootAdsDefinition::Drawn{})
            for (const auto& item : *drawn)
                for (int left = item.value; left > 0; --left) all.Add(item.key);
        return all;
    }
    RefreshLevelLoot();
    std::string fallback = m_defaultDrop ? m_defaultDrop->GetPrefabName() : std::string();
    if (!fallback.empty()) all.Add(fallback);
    for (const LootItemChancePair& entry : m_lootTable) all.Add(entry.GetPrefabName());
    return all;
}

std::string LootTable::DrawEvenly(const std::string& name) {
    Ptr<LootTable> table = Globals::TryGetLoot(name);
    return table ? Globals::RandomElement(table->GetAllLoots()) : "";
}

List<LootItemChancePair> LootTable::GetAllLootPairs() {
    RefreshLevelLoot();
    List<LootItemChancePair> all = m_lootTable;
    if (m_defaultDrop) all.Add(*m_defaultDrop);
    return all;
}

Ptr<LootAdsDefinition> LootTable::GetLootAdsDefinition() const {
    return IsNewLoot ? LootAdsDefinition::Find(m_name) : nullptr;
}

std::string LootTable::ToString() {
    RefreshLevelLoot();
    RollDepth depth(S().rollDepth, m_name);
    std::string text = (m_isLevelLoot ? "[LEVEL Loot: " : "[Loot: ") + m_name + "] Default: ";
    if (depth.IsTooDeep()) return text;
    if (m_defaultDrop) text += m_defaultDrop->ToString();
    for (const LootItemChancePair& entry : m_lootTable) text += " " + entry.ToString();
    return text;
}
