// Everything that the content's texts refer to: objects, loot, levels, sounds, sprites. All of it must exist.
#include <functional>

#include "Packer.h"
#include "data/BinaryTable.h"
#include "data/RowReader.h"
#include "engine/audio/SoundClip.h"
#include "engine/drawing/Sprite.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"
#include "engine/text/Numbers.h"
#include "events/features/ShowInEventLevel.h"
#include "level/LevelData.h"
#include "loot/LootTable.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/CategoryID.h"
#include "ui/settings/PlayerOption.h"

namespace {
using Text = std::string;
using Excel = ExcelTextDatabase;

/// A column of a packed table.
const std::set<Text>& Column(std::string_view table, std::string_view caption) {
    static std::map<std::pair<Text, Text>, std::set<Text>> columns;
    auto [column, isNew] = columns.try_emplace({Text(table), Text(caption)});
    if (!isNew) return column->second;
    for (const Text& resource : Excel::ResourcesOf(table))
        if (Resources::Exists(resource, Resources::k_bytes))
            for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector{resource}))
                if (row.HasColumn(caption)) column->second.insert(row[caption].String());
    return column->second;
}

bool IsObject(const Text& name) {
    return HasCell(Excel::kObjectDefine, "Prefab", name) || HasCell(Excel::kMonsterDefine, "Prefab", name) ||
           HasCell(Excel::kEnemyDefine, "Prefab", name);
}
bool IsLoot(const Text& name) {
    return IsObject(name) || HasCell(Excel::kLootTable, "Loot Table Name", name) ||
           HasCell(Excel::kLoot, "Id", name) || name.starts_with(LootTable::k_LEVEL_LOOT_PREFIX);
}
bool IsLevel(const Text& name) {
    static const auto levels = [] {
        std::set<Text> names;
        if (!Resources::Exists("lb/levels", Resources::k_bytes)) return names;
        BinaryTable<Text, LevelData> table("levels");
        for (const auto& level : table.Entries()) names.insert(level.key);
        return names;
    }();
    return levels.contains(name);
}
bool IsLootItem(const Text& name) {
    return IsObject(name) || IsLevel(name) || HasCell(Excel::kOrder, "ID", name) || TryParse<float>(name);
}
bool IsProduct(const Text& name) {
    return HasCell(Excel::kGold, "Cindle ID", name) || HasCell(Excel::kCatalogGems, "Cindle ID", name);
}
bool IsTip(const Text& name) {
    return HasCell(Excel::Dialogs, "Dialog ID", name) || HasCell(Excel::DialogsRERAR, "Dialog ID", name);
}
bool IsTemplate(const Text& name) {
    return Resources::Exists(name, Resources::k_template);
}
bool IsTerm(const Text& name) {
    return PackedTerms().contains(name);
}
bool IsSound(const Text& name) {
    return AudioLibrary::Has(name);
}

/// All sprites, "atlas/sprite", including those of the package below an overlay; and "atlas/" for each atlas.
const std::set<Text>& Sprites() {
    static const auto sprites = [] {
        std::set<Text> names;
        std::vector<Text> packages = Places::Overlays();
        packages.push_back(Places::Package());
        for (const Text& package : packages) {
            const Json sizes =
                Json::Parse(Files::TryRead(Files::Join(package, "SpriteSizes.json")).value_or("{}"));
            for (const auto& [name, size] : sizes["sprites"].Members()) {
                names.insert(name);
                names.insert(name.substr(0, name.find('/') + 1));
            }
        }
        return names;
    }();
    return sprites;
}

bool IsSprite(const Text& name) {
    return Sprites().contains(name);
}

template <class E>
bool IsValue(const Text& name) {
    return ParseEnum<E>(name).has_value();
}

struct Kind {
    const char* word;
    std::function<bool(const Text& name)> has;
};
template <Names kind>
const TypeInfo* In() {
    return &TypeOf<NameIn<kind>>();
}
const std::map<const TypeInfo*, Kind>& Kinds() {
    auto in = [](const char* table, const char* caption) {
        return [=](const Text& name) { return HasCell(table, caption, name); };
    };
    static const std::map<const TypeInfo*, Kind> kinds = {
        {In<Names::Call>(), {"behaviour", &CustomCalls::Has}},
        {In<Names::Category>(), {"category", &IsValue<CategoryID>}},
        {In<Names::Cinematic>(), {"cinematic", in(Excel::kCinematics, "Cinematics ID")}},
        {In<Names::EventFeature>(), {"event feature", &IsValue<EventFeatureID>}},
        {In<Names::Gift>(), {"gift", in(Excel::kGift, "Id")}},
        {In<Names::Kind>(),
         {"object or category",
          [](const Text& name) { return IsObject(name) || IsValue<CategoryID>(name); }}},
        {In<Names::Level>(), {"level", &IsLevel}},
        {In<Names::LootGroup>(), {"loot group", in(Excel::kLoot, "Id")}},
        {In<Names::LootItem>(), {"object", &IsLootItem}},
        {In<Names::LootList>(), {"loot list", in(Excel::kLootLists, "List ID")}},
        {In<Names::LootTable>(), {"loot table or object", &IsLoot}},
        {In<Names::Object>(), {"object", &IsObject}},
        {In<Names::Option>(), {"option", &PlayerOption::Find}},
        {In<Names::Order>(), {"order", in(Excel::kOrder, "ID")}},
        {In<Names::Product>(), {"product", &IsProduct}},
        {In<Names::Projectile>(), {"projectile", in(Excel::kProjectiles, "Projectile ID")}},
        {In<Names::Reward>(),
         {"object",
          [](const Text& name) {
              return IsObject(name) || name == "EventCurrency" || name == "SoftCurrency";
          }}},
        {In<Names::Scenario>(), {"scenario", in(Excel::kEnemyScenarios, "Scenario ID")}},
        {In<Names::Sound>(), {"sound", &IsSound}},
        {In<Names::Sprite>(), {"sprite", &IsSprite}},
        {In<Names::Template>(), {"template", &IsTemplate}},
        {In<Names::Term>(), {"term", &IsTerm}},
        {In<Names::Tip>(), {"tip", &IsTip}},
        {In<Names::Work>(), {"work", in(Excel::kWorkData, "ID")}},
        {&TypeOf<Ptr<SoundClip>>(), {"sound", &IsSound}},
        {&TypeOf<Ptr<ClipBundle>>(), {"sound", &IsSound}},
        {&TypeOf<Ptr<Sprite>>(), {"sprite", &IsSprite}},
    };
    return kinds;
}

Text Unless(bool isThere, const char* kind, const Text& name) {
    return isThere ? "" : "there is no " + Text(kind) + " " + name;
}
}  // namespace

bool HasCell(std::string_view table, std::string_view caption, const std::string& text) {
    return Column(table, caption).contains(text);
}

std::string MissingName(const TypeInfo& type, const std::string& name) {
    auto kind = Kinds().find(&type);
    return kind == Kinds().end() ? "" : Unless(kind->second.has(name), kind->second.word, name);
}

std::string MissingByForm(const std::string& text) {
    static const auto categories = [] {
        std::set<Text> names;
        for (const Text& term : PackedTerms()) names.insert(term.substr(0, term.find('/') + 1));
        return names;
    }();
    // Code may add the rest of such a name, or fill in a number.
    if (text.ends_with('/') || text.ends_with('_') || text.find('{') != text.npos) return {};
    Text folder = text.substr(0, text.find('/') + 1);
    if (categories.contains(folder)) return Unless(IsTerm(text), "term", text);
    if (Sprites().contains(folder) && text.find_first_of(".ABCDEFGHIJKLMNOPQRSTUVWXYZ") == text.npos)
        return Unless(IsSprite(text), "sprite", text);
    if (text.starts_with("SFX_")) return Unless(IsSound(text), "sound", text);
    if (text.starts_with("ParticleRoot_")) return Unless(IsTemplate(text), "effect", text);
    return {};
}

void Packer::AddNames(const Path& file, const TypeInfo& type, const void* value) {
    struct Context {
        Packer& packer;
        const Path& file;
        const TypeInfo& type;
    } context{*this, file, type};
    switch (type.kind) {
        case TypeKind::Record:
            for (const FieldInfo& field : type.fields().All()) AddNames(file, *field.type, field.In(value));
            break;
        case TypeKind::List:
            for (int i = 0; i < type.count(value); ++i)
                AddNames(file, type.element(), type.at(const_cast<void*>(value), i));
            break;
        case TypeKind::Map:
        case TypeKind::Optional:
            type.visit(value, &context, [](void* context, const void*, const void* entry) {
                auto& [packer, file, type] = *static_cast<Context*>(context);
                packer.AddNames(file, type.element(), entry);
            });
            break;
        case TypeKind::Custom:
            if (Kinds().contains(&type)) m_names.insert({&type, type.toJson(value).AsText(), file});
            break;
        default: break;
    }
}

void Packer::CheckNames() {
    for (const auto& [type, name, file] : m_names) {
        Text problem = name.empty() ? "" : MissingName(*type, name);
        if (problem.empty()) continue;
        // If the name isn't in the file itself, it comes from a template that it extends, or is a default.
        auto [begin, end] = Mentions().equal_range(name);
        bool isHere = std::any_of(begin, end, [&](const auto& each) { return each.second.file == file; });
        for (; begin != end; ++begin)
            if (!isHere || begin->second.file == file) m_problems.insert({begin->second, problem});
    }
    for (const auto& [text, place] : Mentions())
        if (Text problem = MissingByForm(text); !problem.empty()) m_problems.insert({place, problem});
}
