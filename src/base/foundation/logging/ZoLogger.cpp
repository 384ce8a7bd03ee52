#include "foundation/logging/ZoLogger.h"

#include <algorithm>
#include <typeinfo>

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Text.h"
#include "engine/text/Format.h"

namespace {
using Level = ZoLogger::Level;

/// The part of a rule after the category: the levels, and whether it must name some.
struct Concerned {
    std::string_view levels;
    bool mustName;
};

std::optional<Concerned> Match(std::string_view key, std::string_view category) {
    size_t star = key.find("*.");
    if (star == std::string_view::npos) {
        bool exact = key.size() > category.size() && key.starts_with(category) && key[category.size()] == '.';
        return exact ? std::optional(Concerned{key.substr(category.size()), true}) : std::nullopt;
    }
    if (star > 0 && !(category.size() > star && category.starts_with(key.substr(0, star)))) return {};
    return Concerned{key.substr(star), false};
}

/// The levels that a rule sets for a category, and how.
struct Affected {
    std::vector<EnumInfo::Value> levels;
    bool on = false;
};

Affected GetAffectedLogLevelsByRule(std::string_view rule, std::string_view category) {
    rule = Trimmed(rule);
    size_t equals = rule.find('=');
    std::string_view key = rule.substr(0, equals),
                     state = equals < rule.size() ? rule.substr(equals + 1) : "";
    Affected affected{.on = state == "1" || state == "true"};
    if (key.empty() || (!affected.on && state != "0" && state != "false"))
        throw FormatError("Invalid Rule. For example: category.subcategory=true");
    auto concerned = Match(key, category);
    if (!concerned) return affected;
    std::string_view levels = concerned->levels;
    levels.remove_prefix(std::min(levels.find_first_not_of("*."), levels.size()));
    if (levels.empty()) {
        if (concerned->mustName)
            throw FormatError(
                "Invalid rule for Logger. You should also enter a log level at the end of rule. For Example: "
                "logcategory.debug|info|verbose");
        affected.levels = EnumInfoOf(Level()).Values();
    }
    for (std::string_view name : Split(levels, '|'))
        for (const EnumInfo::Value& level : EnumInfoOf(Level()).Values())
            if (LowerCase(level.name) == name) affected.levels.push_back(level);
    return affected;
}

void Apply(std::string_view rule, ZoLogger::Category& category) {
    Affected affected = GetAffectedLogLevelsByRule(rule, category.name);
    for (const EnumInfo::Value& level : affected.levels) {
        category.isOn[level.value] = affected.on;
        LogInfo("[Category] Setting Log Level: " + level.name + " -> " + (affected.on ? "YES" : "NO"));
    }
}
}  // namespace

ZoLogger& ZoLogger::GetInstance() {
    return Static<ZoLogger>();
}

LogWriter ZoLogger::GetLogWriter(std::string_view name) {
    if (name.empty()) throw InvalidOperation("Category cannot be empty or null.");
    ZoLogger& logger = GetInstance();
    Shared<Category>& category = logger.m_categories.GetOrAdd(std::string(name));
    if (!category) {
        category = Make<Category>();
        category->name = name;
        for (const std::string& rule : logger.m_rules) Apply(rule, *category);
    }
    return LogWriter(category);
}

void ZoLogger::SetFilterRule(std::string_view rule) {
    // Throws if the rule would be invalid for its own category, even if that doesn't exist yet.
    GetAffectedLogLevelsByRule(rule, Trimmed(rule.substr(0, rule.find('.'))));
    m_rules.emplace_back(rule);
    for (auto& entry : m_categories) Apply(rule, *entry.value);
}

void ZoLogger::AddPlugin(Shared<Plugin> plugin) {
    const Plugin& added = *plugin;
    for (const Shared<Plugin>& each : m_plugins) {
        const Plugin& present = *each;
        if (typeid(present) == typeid(added))
            throw InvalidOperation("The plugin of " + Demangled(typeid(added).name()) + " is already added.");
    }
    m_plugins.push_back(std::move(plugin));
}

void ZoLogger::Write(const Line& line) const {
    if (!line.IsEnabled()) return;
    for (const Shared<Plugin>& plugin : m_plugins) plugin->Write(line);
}

std::string ZoLogger::Line::BuildMessage() const {
    const Configuration& form = GetInstance().configuration;
    std::string text = "[" + EnumText(level == Level::Custom ? Level::Debug : level) + "] ";
    if (!form.formatCategoryManually) text += "[" + category.name + "] ";
    text += message;
    if (form.timestamp) text = Format(form.timestampFormat, time) + " " + text;
    text = "[Zo] " + text;
    return color.empty() ? text : "<color=" + std::string(color) + ">" + text + "</color>";
}

void LogWriter::Log(Level level, std::string_view message, std::string_view color) const {
    if (m_category) ZoLogger::GetInstance().Write({DateTime::Now(), level, *m_category, message, color});
}
