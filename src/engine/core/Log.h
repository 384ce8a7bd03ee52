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
/// Logs an error once in full; later ones with the same text are only counted, and the count is logged at
/// times. Details, which may take long to gather, stand behind the first one only.
void LogRepeatedError(const std::string& text, std::string (*details)() = nullptr);

/// Sinks run on the writing thread, one call at a time. Answers a number for `RemoveLogSink`.
int AddLogSink(void (*sink)(void* context, LogLevel level, std::string_view text), void* context);
void RemoveLogSink(int sink);
/// Whether lines go to standard error too (they do until told otherwise).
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
