#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Map.h"
#include "engine/core/Shared.h"
#include "engine/text/DateTime.h"

class LogWriter;

/// The log of the service framework: one category per class, with each level switched on or off. Without a
/// plug-in, nothing is written.
class ZoLogger {
public:
    ENUM_IN_CLASS(Level, Verbose, Debug, Info, Warning, Critical, Fatal, Custom)

    // For highlighted lines.
    static constexpr const char *DEFAULT_MOCK_LOG_COLOR = "#ff00ffff", *COLOR__RED = "#ff0000ff",
                                *COLOR__GREEN = "#00ff00ff", *COLOR__BLUE = "#0000ffff",
                                *COLOR__YELLOW = "#ffff00ff", *COLOR__PINK = "#ff1493ff",
                                *COLOR__ORANGE = "#ff8c00ff";

    struct Configuration {
        bool enabled = true;
        bool timestamp = true;
        std::string timestampFormat = "[{0:yyyy-MM-dd HH:mm:ss}]";
        bool formatCategoryManually = false;  // the plug-in shows it in its own way
    };
    struct Category : Object {
        std::string name;
        bool isOn[7] = {false, true, true, true, true, true, true};  // by level
    };
    struct Line {
        DateTime time;  // local
        Level level;
        const Category& category;
        std::string_view message, color;

        bool IsEnabled() const { return GetInstance().configuration.enabled && category.isOn[int(level)]; }
        /// "[Zo] [2024-05-01 13:02:03] [Info] [Category] message"
        std::string BuildMessage() const;
    };
    class Plugin : public Object {
    public:
        virtual void Write(const Line& line) = 0;
    };

    static ZoLogger& GetInstance();
    /// Throws if the name is empty.
    static LogWriter GetLogWriter(std::string_view category);

    /// Switches levels of categories, including future ones: "Store.debug|info=false", "*.warning=true",
    /// "Pers*.=0". Throws `FormatError` if the state is missing, or levels that it must name.
    void SetFilterRule(std::string_view rule);
    /// Throws if there already is a plug-in of that type.
    void AddPlugin(Shared<Plugin> plugin);
    void RemovePlugin(const Shared<Plugin>& plugin) { std::erase(m_plugins, plugin); }
    void ClearPlugins() { m_plugins.clear(); }
    template <class T>
    Shared<T> GetPlugin() const {
        for (const Shared<Plugin>& plugin : m_plugins)
            if (auto found = plugin.template As<T>()) return found;
        return nullptr;
    }
    void Write(const Line& line) const;

    Configuration configuration;

private:
    Map<std::string, Shared<Category>> m_categories;
    std::vector<std::string> m_rules;
    std::vector<Shared<Plugin>> m_plugins;
};

/// Writes the lines of one category. A default one writes nothing.
class LogWriter {
public:
    using Level = ZoLogger::Level;

    LogWriter() = default;
    explicit LogWriter(Shared<ZoLogger::Category> category) : m_category(std::move(category)) {}

    void Log(Level level, std::string_view message, std::string_view color = {}) const;
    void Verbose(std::string_view message) const { Log(Level::Verbose, message); }
    void Debug(std::string_view message) const { Log(Level::Debug, message); }
    void Info(std::string_view message) const { Log(Level::Info, message); }
    void Warning(std::string_view message) const { Log(Level::Warning, message); }
    void Critical(std::string_view message) const { Log(Level::Critical, message); }
    void Fatal(std::string_view message) const { Log(Level::Fatal, message); }

private:
    Shared<ZoLogger::Category> m_category;
};
