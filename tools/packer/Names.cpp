// The texts of tables that name something: an object, loot, a template, a term, a sound, a behaviour.
#include <set>

#include "Packer.h"
#include "data/ExcelTextDatabase.h"
#include "data/RowReader.h"
#include "engine/audio/SoundClip.h"
#include "engine/files/Resources.h"
#include "loot/LootTable.h"
#include "objects/behaviours/CustomCalls.h"

namespace {
/// A column of a table, as it is packed.
std::set<std::string> Column(std::string_view table, std::string_view caption) {
    std::set<std::string> names;
    for (const std::string& resource : ExcelTextDatabase::ResourcesOf(table))
        if (Resources::Exists(resource, Resources::k_bytes))
            for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector{resource}))
                names.insert(row[caption].String());
    return names;
}

bool IsObject(const std::string& name) {
    static const auto things = Column(ExcelTextDatabase::kObjectDefine, "Prefab"),
                      dragons = Column(ExcelTextDatabase::kMonsterDefine, "Prefab"),
                      zomblins = Column(ExcelTextDatabase::kEnemyDefine, "Prefab");
    return things.contains(name) || dragons.contains(name) || zomblins.contains(name);
}
bool IsLoot(const std::string& name) {
    static const auto tables = Column(ExcelTextDatabase::kLootTable, "Loot Table Name"),
                      groups = Column(ExcelTextDatabase::kLoot, "Id");
    return IsObject(name) || tables.contains(name) || groups.contains(name) ||
           name.starts_with(LootTable::k_LEVEL_LOOT_PREFIX);
}
}  // namespace

std::string MissingName(const TypeInfo& type, const std::string& name) {
    auto unless = [&](bool isThere, const char* kind) {
        return isThere ? std::string() : "there is no " + std::string(kind) + " " + name;
    };
    if (&type == &TypeOf<TemplateName>())
        return unless(Resources::Exists(name, Resources::k_template), "template");
    if (&type == &TypeOf<TermName>()) return unless(PackedTerms().contains(name), "term");
    if (&type == &TypeOf<ObjectName>()) return unless(IsObject(name), "object");
    if (&type == &TypeOf<LootTableName>()) return unless(IsLoot(name), "loot table or object");
    if (&type == &TypeOf<CallName>()) return unless(CustomCalls::Has(name), "behaviour");
    if (&type == &TypeOf<Ptr<SoundClip>>() || &type == &TypeOf<Ptr<ClipBundle>>())
        return unless(AudioLibrary::Has(name), "sound");
    return {};
}
