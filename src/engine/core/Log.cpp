#include "engine/core/Log.h"

#include <cstdio>
#include <map>
#include <mutex>
#include <vector>

#include "engine/core/Errors.h"

namespace {
struct Sink {
    int id;
    void (*call)(void*, LogLevel, std::string_view);
    void* context;
};
struct Logging {
    std::recursive_mutex lock;
    std::vector<Sink> sinks;
    std::map<std::string, int> repeated;
    int lastSink = 0;
    bool toConsole = true;
};
Logging& State() {
    static Logging* logging = new Logging;
    return *logging;
}
}  // namespace

void Log(LogLevel level, std::string_view text) {
    Logging& state = State();
    std::lock_guard guard(state.lock);
    if (state.toConsole) {
        const char* mark = level == LogLevel::Error     ? "error: "
                           : level == LogLevel::Warning ? "warning: "
                                                        : "";
        std::fprintf(stderr, "%s%.*s\n", mark, int(text.size()), text.data());
    }
    for (size_t i = 0; i < state.sinks.size(); ++i) state.sinks[i].call(state.sinks[i].context, level, text);
}

void LogRepeatedError(const std::string& text, std::string (*details)()) {
    Logging& state = State();
    int times;
    {
        std::lock_guard guard(state.lock);
        if (state.repeated.size() > 1000) state.repeated.clear();
        times = ++state.repeated[text];
    }
    if (times == 1) return LogError(details ? text + "\n" + details() : text);
    if ((times & (times - 1)) == 0) LogError(text + " (" + std::to_string(times) + " times)");
}

int AddLogSink(void (*call)(void*, LogLevel, std::string_view), void* context) {
    Logging& state = State();
    std::lock_guard guard(state.lock);
    state.sinks.push_back({++state.lastSink, call, context});
    return state.lastSink;
}

void RemoveLogSink(int sink) {
    Logging& state = State();
    std::lock_guard guard(state.lock);
    std::erase_if(state.sinks, [&](const Sink& each) { return each.id == sink; });
}

void SetLogToConsole(bool on) {
    State().toConsole = on;
}

LogCapture::LogCapture() {
    {
        std::lock_guard guard(State().lock);
        State().repeated.clear();  // lines logged before must be logged again
    }
    m_sink = AddLogSink(
        [](void* self, LogLevel level, std::string_view text) {
            static_cast<LogCapture*>(self)->m_text += EnumText(level) + ": " + std::string(text) + "\n";
        },
        this);
}
LogCapture::~LogCapture() {
    RemoveLogSink(m_sink);
}
std::string LogCapture::Text() const {
    std::lock_guard guard(State().lock);
    return m_text;
}

void ReportCaughtError(const char* where) {
    LogRepeatedError(std::string(where) + ": " + CurrentErrorText());
}
