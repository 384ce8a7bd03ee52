// Checks that need several rows or tables: a breed is complete, a level can be reached, loot leads somewhere.
#include <algorithm>

#include "Tables.h"
#include "data/RowReader.h"
#include "engine/core/Json.h"
#include "engine/files/Resources.h"
#include "engine/templates/Template.h"
#include "engine/text/Numbers.h"
#include "features/magicpool/MagicPoolDefinition.h"
#include "loot/LootTable.h"
#include "sound/MusicManager.h"
#include "worldmap/tips/TomeTip.h"

namespace {
using Excel = ExcelTextDatabase;
using Text = std::string;
using namespace std::string_literals;

/// Columns that accept only certain words, which aren't names in C++.
void CheckWords(Packer& packer, const Tables& tables) {
    struct Rule {
        const char *table, *caption;
        std::set<Text> words;
    };
    const Rule rules[] = {
        {Excel::kObjectDefine, "Type", {"functionality"}},
        {Excel::kObjectDefine, "Hide Selection Info and Highlight", {"Info", "Highlight", "x", "X"}},
        {Excel::kObjectDefine, "RandomSpawnNearby", {"x", "1", "2", "3"}},
        {Excel::kGold, "Type", {"One Time", "Subscription", "Consumable"}},
        {Excel::kCatalogGems, "Type", {"One Time", "Subscription", "Consumable"}},
        {Excel::kTimedShop, "Price Tier", {"1", "2", "3", "Mystery"}},
        {Excel::kCatalogShop, "TabIndex", {"1", "2", "3", "4", "5"}},
        {"lb/levels", "LevelCompleteSoundIndex", {"1", "2", "3", "4", "5"}},
        {Excel::kEggBankDropRates, "Event", {"Daily Chest", "Zozi"}},
        {Excel::kEggBankContent, "Slot", {"Unopened", "Decision:1", "Decision:2", "Decision:3"}},
        {Excel::kEggBankContent, "Misc", {"Dupe", "Unweighted", "Weighted"}},
    };
    for (const Rule& rule : rules)
        for (const SheetRow& row : RowsOf(tables, rule.table))
            if (Text text = row[rule.caption]; !text.empty() && !rule.words.contains(text))
                row.Problem(packer, rule.caption, text + " says nothing here");
}

/// A column in which each row needs a different value.
void CheckOwn(Packer& packer, const std::vector<SheetRow>& rows, const char* caption, const char* problem) {
    std::set<Text> taken;
    for (const SheetRow& row : rows)
        if (Text text = row[caption]; !text.empty() && !taken.insert(text).second)
            row.Problem(packer, caption, problem);
}

/// A table can only refer to those above it: a missing name is treated as an object.
void CheckLootTables(Packer& packer, const Tables& tables) {
    std::set<Text> below;
    for (const SheetRow& row : RowsOf(tables, Excel::kLootTable)) below.insert(row["Loot Table Name"]);
    for (const SheetRow& row : RowsOf(tables, Excel::kLoot)) below.insert(row["Id"]);
    for (const SheetRow& row : RowsOf(tables, Excel::kLootTable)) {
        for (const char* caption : {"Default Item", "Item 1", "Item 2", "Item 3", "Item 4", "Item 5"})
            if (below.contains(row[caption]))
                row.Problem(packer, caption, row[caption] + " must be above this table");
        for (const char* number : {"1", "2", "3", "4", "5"})
            if (!row["Item "s + number].empty() && row["Chance "s + number].empty())
                row.Problem(packer, "Chance "s + number, "the item has no chance");
        below.erase(row["Loot Table Name"]);
    }
}

void CheckLootGroups(Packer& packer, const Tables& tables) {
    for (const SheetRow& row : RowsOf(tables, Excel::kLoot)) {
        size_t items = row.List("ItemID").size(), counts = row.List("ItemCnt").size();
        if (counts != items && (counts > 0 || row["ExType"].empty()))
            row.Problem(packer, "ItemCnt", "expected as many as there are items");
        if (row["Type"] != "2" && row.List("ItemProb").size() != items)
            row.Problem(packer, "ItemProb", "expected as many as there are items");
    }
}

void CheckMagic(Packer& packer, const Tables& tables) {
    for (const SheetRow& row : RowsOf(tables, Excel::kMagicAction)) {
        std::vector<Text> needs = row.List("Unlock_Required");
        for (size_t i = 0; i < needs.size(); i += 2)
            if (!MagicAction::Checks().Contains(needs[i]) || i + 1 == needs.size())
                row.Problem(packer, "Unlock_Required", "expected a check and its term, not " + needs[i]);
    }
}

/// Icons are referred to by their index in a list.
void CheckIcons(Packer& packer, const Tables& tables) {
    int count = Resources::LoadJson("config/MatchObjectSpriteConfig")["sprites"].Count();
    std::vector<SheetRow> rows = RowsOf(tables, "lb/matchobjectspritedefs");
    for (const SheetRow& row : rows) {
        if (Text name = row["PrefabId"]; !Resources::Exists(name, Resources::k_template))
            row.Problem(packer, "PrefabId", "there is no template " + name);
        if (TryParse<int>(row["SpriteIndex"]).value_or(count) >= count)
            row.Problem(packer, "SpriteIndex", "config/MatchObjectSpriteConfig.json has no such sprite");
    }
    CheckOwn(packer, rows, "SpriteIndex",
             "another one has this sprite of config/MatchObjectSpriteConfig.json");
}

/// A tip's text may be missing if a cinematic explains enough. Tips are shown by their id: by the game, a
/// row, or the world map after a level.
void CheckTips(Packer& packer, const Tables& tables) {
    std::set<Text> named;
    for (const auto& [name, table] : tables)
        for (const SheetRow& row : RowsOf(tables, name))
            for (size_t i = 1; i < row.row.cells.size(); ++i) named.insert(row.row.cells[i]);
    for (const char* table : {Excel::Dialogs, Excel::DialogsRERAR})
        for (const SheetRow& row : RowsOf(tables, table)) {
            Text id = row["Dialog ID"], text = row["Key - Body"];
            if (text != "CINEMATIC_ONLY" && !PackedTerms().contains(text))
                row.Problem(packer, "Key - Body", "there is no term " + text);
            bool isShown = id.empty() || ParseEnum<GameTipTypeID>(id) || named.contains(id) ||
                           !row["Show In World Map After Level"].empty();
            if (!isShown) row.Problem(packer, "Dialog ID", "nothing shows the tip " + id);
        }
}

// ---- Chains and breeds ----

struct ChainLink {
    Text prefab;
    int order;
    bool isEgg;
};

/// From the objects' and the dragons' tables.
std::map<Text, std::vector<ChainLink>> Chains() {
    std::map<Text, std::vector<ChainLink>> chains;
    for (const char* table : {Excel::kObjectDefine, Excel::kMonsterDefine})
        for (const Text& resource : Excel::ResourcesOf(table))
            if (Resources::Exists(resource, Resources::k_bytes))
                for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector{resource}))
                    if (Text chain = row["Key - Chain"].String(); !chain.empty())
                        chains[chain].push_back({row["Prefab"].String(), row["Chain Order"].Int32(),
                                                 row.HasColumn("Is Egg") && row["Is Egg"].Bool()});
    return chains;
}

bool Merges(const Text& prefab) {
    return HasCell(Excel::kCombos, "Match Input Item", prefab);
}

void CheckMerges(Packer& packer, const Tables& tables) {
    for (const SheetRow& row : RowsOf(tables, Excel::kCombos)) {
        Text output = row["Default Output"];
        if (output.empty()) row.Problem(packer, "Default Output", "the merge gives nothing");
        if (output == row["Match Input Item"])
            row.Problem(packer, "Default Output", output + " merges into itself");
    }
    // Breeds merge, and other chains if any of their things does.
    for (const auto& [name, chain] : Chains()) {
        bool isMerged = HasCell(Excel::kBreeds, "Breed Chain ID", name) ||
                        std::ranges::any_of(chain, &Merges, &ChainLink::prefab);
        int last = std::ranges::max(chain, {}, &ChainLink::order).order;
        for (const char* table : {Excel::kObjectDefine, Excel::kMonsterDefine})
            for (const SheetRow& row : RowsOf(tables, table))
                if (isMerged && row["Key - Chain"] == name && !Merges(row["Prefab"]) &&
                    TryParse<int>(row["Chain Order"]).value_or(last) < last)
                    row.Problem(packer, "Prefab",
                                row["Prefab"] + " merges into nothing: _Data_Combos has no row for it");
    }
}

/// A chain's things are listed in its order; one that was copied is still in the other's chain.
void CheckChains(Packer& packer, const Tables& tables) {
    std::set<std::pair<Text, Text>> taken;
    for (const char* table : {Excel::kObjectDefine, Excel::kMonsterDefine})
        for (const SheetRow& row : RowsOf(tables, table))
            if (Text chain = row["Key - Chain"];
                !chain.empty() && !taken.emplace(chain, row["Chain Order"]).second)
                row.Problem(packer, "Chain Order", "another thing has this place in " + chain);
}

void CheckBreeds(Packer& packer, const Tables& tables) {
    std::vector<SheetRow> breeds = RowsOf(tables, Excel::kBreeds),
                          dragons = RowsOf(tables, Excel::kMonsterDefine);
    if (breeds.empty() && dragons.empty()) return;
    std::map<Text, std::vector<ChainLink>> chains = Chains();
    for (const SheetRow& row : breeds) {
        const char* caption = "Breed Chain ID";
        if (!std::ranges::count(chains[row[caption]], true, &ChainLink::isEgg))
            row.Problem(packer, caption, "the breed has no egg: no object with \"Is Egg\" has this chain");
        if (!Resources::Exists("Icon/" + row["Image"], Resources::k_template))
            row.Problem(packer, "Image",
                        "the breed has no portrait: there is no template Icon/" + row["Image"]);
        for (const char* place : {"Sort Order", "Sort"})
            if (row[place].empty()) row.Problem(packer, place, "the breed has no place in the book");
    }
    for (const char* place : {"Sort Order", "Sort"})
        CheckOwn(packer, breeds, place, "another breed has this place in the book");
    for (const SheetRow& row : dragons) {
        if (!HasCell(Excel::kBreeds, "Breed Chain ID", row["Key - Chain"]))
            row.Problem(packer, "Key - Chain",
                        "the breed isn't in the book: _Data_Breeds has no row for " + row["Key - Chain"]);
        for (const SheetRow& breed : breeds)
            if (breed["Breed Chain ID"] == row["Key - Chain"] && breed["Type"] != row["Type"])
                row.Problem(packer, "Type", "_Data_Breeds has " + breed["Type"] + " for this breed");
    }
}

// ---- Levels ----

void CheckParents(Packer& packer, const SheetRow& level, const std::vector<SheetRow>& levels) {
    for (const SheetRow& other : levels) {
        bool unlocks = std::ranges::count(other.List("LevelUnlocks"), level["LevelID"]) > 0,
             isParent = std::ranges::count(level.List("Parent"), other["LevelID"]) > 0;
        if (unlocks && !isParent)
            level.Problem(packer, "Parent", other["LevelID"] + " unlocks this level, but is no parent of it");
        if (isParent && !unlocks && level["IsChallenge"].empty())
            level.Problem(packer, "Parent", "the LevelUnlocks of " + other["LevelID"] + " lack this level");
    }
}

void CheckPlaces(Packer& packer, const std::vector<SheetRow>& places) {
    int looks = Resources::LoadJson("config/MapLocationDisplayDefinition")["DisplayDefinitions"].Count();
    std::set<Text> taken;
    for (const SheetRow& place : places) {
        if (TryParse<int>(place["Icon"]).value_or(0) >= looks)
            place.Problem(packer, "Icon", "config/MapLocationDisplayDefinition.json has no such look");
        if (!taken.insert(place.sheet.file.string() + place["X"] + "," + place["Y"]).second)
            place.Problem(packer, "X", "another place has this position");
    }
}

void CheckFog(Packer& packer, const std::vector<SheetRow>& levels, const std::vector<SheetRow>& goals) {
    std::set<std::pair<Text, Text>> lifted;
    for (const SheetRow& goal : goals) {
        Text id = goal["LevelID"], fog = goal["FogGroup"];
        if (fog.empty()) continue;
        if (!FogOn(id).contains(fog)) goal.Problem(packer, "FogGroup", "the level's map has no fog " + fog);
        if (!lifted.emplace(id, fog).second)
            goal.Problem(packer, "FogGroup", "another goal lifts the fog " + fog);
    }
    for (const SheetRow& level : levels)
        for (const Text& fog : FogOn(level["LevelID"]))
            if (!fog.starts_with("Key_") && !fog.starts_with("WorkFog_") &&
                !lifted.contains({level["LevelID"], fog}))
                level.Problem(packer, "LevelID", "no goal lifts the fog " + fog + " of this level");
}

void CheckShopTags(Packer& packer, const Tables& tables, const std::vector<SheetRow>& levels) {
    std::set<Text> asked;
    for (const SheetRow& row : RowsOf(tables, Excel::kBreeds)) asked.insert("book_" + row["Breed Chain ID"]);
    for (const SheetRow& level : levels)
        for (const Text& tag : level.List("ShopTags")) asked.insert(tag);
    for (const SheetRow& row : RowsOf(tables, Excel::kCatalogShop))
        for (const Text& tag : row.List("Tag"))
            if (!asked.contains(tag))
                row.Problem(packer, "Tag", "no level and no breed asks for the tag " + tag);
}

void CheckLevels(Packer& packer, const Tables& tables) {
    std::vector<SheetRow> levels = RowsOf(tables, "lb/levels"), goals = RowsOf(tables, "lb/goals");
    auto has = [](const std::vector<SheetRow>& rows, std::string_view caption, const Text& text) {
        return std::ranges::any_of(rows, [&](const SheetRow& row) { return row[caption] == text; });
    };
    std::vector<SheetRow> places = RowsOf(tables, "World/MapLocation");
    for (const SheetRow& place : RowsOf(tables, "XMas/MapLocation")) places.push_back(place);

    std::set<Text> suffixes;
    for (const auto& [name, table] : tables)
        for (const SheetRow& row : RowsOf(tables, name))
            for (const Text& cell : row.row.cells)
                if (cell.starts_with(LootTable::k_LEVEL_LOOT_PREFIX))
                    suffixes.insert(cell.substr(LootTable::k_LEVEL_LOOT_PREFIX.size()));

    Ptr<Template> sounds = levels.empty() ? nullptr : FindTemplate("SceneSounds");
    Ref<MusicManager> music;
    if (sounds && sounds->Prototype()) music = sounds->Prototype()->GetComponent<MusicManager>();

    std::vector<SheetRow> numbered;
    for (const SheetRow& level : levels) {
        Text id = level["LevelID"];
        if (!Resources::Exists("Levels/" + id, Resources::k_bytes))
            level.Problem(packer, "LevelID", "the level has no map: content/levels/" + id + ".json");
        bool isOnMap =
            level["IsTest"].empty() && level["EventType"].empty() && level["UnlockIndexGoal"].empty();
        if (isOnMap && !has(places, "LevelID", id) && !has(places, "ChallengeID", id))
            level.Problem(packer, "LevelID", "the level has no place on a map: World/MapLocation.csv");
        // A challenge has the place and number of another level, and opens with it.
        if (isOnMap && level["IsChallenge"].empty()) numbered.push_back(level);
        CheckParents(packer, level, levels);
        if (Text goal = level["UnlockIndexGoal"]; !goal.empty() && !has(goals, "GoalID", goal))
            level.Problem(packer, "UnlockIndexGoal", "there is no goal " + goal);
        if (Text prefix = level["LevelLootPrefix"]; !prefix.empty())
            for (const Text& suffix : suffixes)
                if (!HasCell(Excel::kLootTable, "Loot Table Name", prefix + suffix))
                    level.Problem(packer, "LevelLootPrefix", "there is no loot table " + prefix + suffix);
        if (Text chest = level["TimedChestPrefix"]; !chest.empty())
            for (const char* size : {"T1", "T2", "T3", "T1_Big", "T2_Big", "T3_Big"})
                if (!HasCell(Excel::kObjectDefine, "Prefab", chest + size))
                    level.Problem(packer, "TimedChestPrefix", "there is no object " + chest + size);
        for (const char* track : {"MusicTrackIndex", "MusicTrackIndex2"})
            if (music && TryParse<int>(level[track]).value_or(0) >= int(music->LevelTracks().size()))
                level.Problem(packer, track, "\"SceneSounds\" has no such MUSIC_Level");
    }
    CheckOwn(packer, numbered, "LevelChainNumber", "another level has this number on the map");
    CheckPlaces(packer, places);
    CheckFog(packer, levels, goals);
    if (!levels.empty()) CheckShopTags(packer, tables, levels);
}
}  // namespace

void CheckRules(Packer& packer, const Tables& tables) {
    CheckWords(packer, tables);
    CheckLootTables(packer, tables);
    CheckLootGroups(packer, tables);
    CheckMerges(packer, tables);
    CheckChains(packer, tables);
    CheckMagic(packer, tables);
    CheckIcons(packer, tables);
    CheckTips(packer, tables);
    CheckBreeds(packer, tables);
    CheckLevels(packer, tables);
}
