#include "engine/platform/CategoryLogger.h"

#include "engine/core/Event.h"
#include "engine/core/Log.h"

void ConsoleSink::Write(const LogEntry& entry) {
    LogLevel level = entry.level >= EntryLevel::Error     ? LogLevel::Error
                     : entry.level == EntryLevel::Warning ? LogLevel::Warning
                                                          : LogLevel::Info;
    Log(level, "[" + entry.category + "] " + entry.message);
}

CategoryLogger LoggerFactory::GetLogger(std::string_view category) const {
    return {Shared<const LoggerFactory>(this), category};
}

void LoggerFactory::Write(const LogEntry& entry) const {
    for (const Shared<LogSink>& sink : m_sinks) {
        try {
            sink->Write(entry);
        } catch (...) {
            ReportCaughtError("a sink of the log");
        }
    }
}

void CategoryLogger::Write(EntryLevel level, std::string_view message, const LogEventId& event) const {
    if (!m_factory || level < m_factory->Least()) return;
    m_factory->Write({level, m_category, event, DateTime::UtcNow(), std::string(message)});
}
