#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "engine/text/DateTime.h"

ENUM(EntryLevel, Trace, Debug, Information, Warning, Error, Critical)

/// Marks entries of one kind, so that a sink can select them. 0 marks nothing.
struct LogEventId {
    int number = 0;
    std::string name;
};

struct LogEntry {
    EntryLevel level = EntryLevel::Debug;
    std::string category;
    LogEventId event;
    DateTime time;  // UTC
    std::string message;
};

/// A destination for entries. Called on the thread that writes them, several at once.
class LogSink : public Object {
public:
    virtual void Write(const LogEntry& entry) = 0;
};

/// Shows entries in the platform's log.
class ConsoleSink : public LogSink {
public:
    void Write(const LogEntry& entry) override;
};

class CategoryLogger;

/// A set of sinks, and the maker of loggers for them. It never changes: to change the sinks, make another
/// factory; existing loggers keep theirs.
class LoggerFactory : public Object {
public:
    explicit LoggerFactory(std::vector<Shared<LogSink>> sinks, EntryLevel least = EntryLevel::Trace)
        : m_sinks(std::move(sinks)), m_least(least) {}

    CategoryLogger GetLogger(std::string_view category) const;
    /// A failing sink is reported, and affects neither the others nor the caller.
    void Write(const LogEntry& entry) const;
    EntryLevel Least() const { return m_least; }

private:
    std::vector<Shared<LogSink>> m_sinks;
    EntryLevel m_least;
};

/// Writes entries of one category. Without a factory, it writes nothing.
class CategoryLogger {
public:
    CategoryLogger() = default;
    CategoryLogger(Shared<const LoggerFactory> factory, std::string_view category)
        : m_factory(std::move(factory)), m_category(category) {}

    void Write(EntryLevel level, std::string_view message, const LogEventId& event = {}) const;
    void Debug(std::string_view message, const LogEventId& event = {}) const {
        Write(EntryLevel::Debug, message, event);
    }
    void Info(std::string_view message, const LogEventId& event = {}) const {
        Write(EntryLevel::Information, message, event);
    }
    void Warning(std::string_view message, const LogEventId& event = {}) const {
        Write(EntryLevel::Warning, message, event);
    }
    void Error(std::string_view message, const LogEventId& event = {}) const {
        Write(EntryLevel::Error, message, event);
    }
    const std::string& Category() const { return m_category; }
    explicit operator bool() const { return bool(m_factory); }

private:
    Shared<const LoggerFactory> m_factory;
    std::string m_category;
};
