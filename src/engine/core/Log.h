#pragma once
#include <string>
#include <string_view>

#include "engine/core/Enum.h"

ENUM(LogLevel, Info, Warning, Error)

/// The platform's log: standard error, and every sink. Safe on any thread.
void Log(LogLevel level, std::string_view text);
inline void LogInfo(std::string_view text) {
    Log(LogLevel::Info, text);
}
inline void LogWarning(std::string_view text) {
    Log(LogLevel::Warning, text);
}
inline void LogError(std::string_view text) {
    Log(LogLevel::Error, text);
}
/// Logs an error in full once; repeats of the same text are only counted, and the count is logged now and
/// then. Details, which may take long to gather, are only added to the first one.
void LogRepeatedError(const std::string& text, std::string (*details)() = nullptr);

/// Sinks run on the writing thread, one call at a time. Returns a number for `RemoveLogSink`.
int AddLogSink(void (*sink)(void* context, LogLevel level, std::string_view text), void* context);
void RemoveLogSink(int sink);
/// Whether lines also go to standard error; on by default.
void SetLogToConsole(bool on);

/// Collects log lines while it lives; for tests.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;
    std::string Text() const;
    bool Has(std::string_view part) const { return Text().find(part) != std::string::npos; }

private:
    std::string m_text;
    int m_sink;
};
