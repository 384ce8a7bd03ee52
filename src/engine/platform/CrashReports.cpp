#include "engine/platform/CrashReports.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <mutex>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"

namespace {
constexpr int k_deepestStack = 64;

struct Keys {
    std::mutex lock;
    Map<std::string, std::string> values;
};

void Report(std::string text) {
    auto& keys = Static<Keys>();
    std::lock_guard guard(keys.lock);
    for (const auto& entry : keys.values) text += "\n  " + entry.key + ": " + entry.value;
    LogError("crash report: " + text);
}
}  // namespace

void CrashReports::Log(std::string_view message) {
    LogInfo("log from firebase:" + std::string(message));
}

void CrashReports::Exception(const std::exception_ptr& error, std::string_view message) {
    std::string text = "no exception";
    try {
        if (error) std::rethrow_exception(error);
    } catch (...) {
        text = CurrentErrorText();
    }
    Report(message.empty() ? text : std::string(message) + ": " + text);
}

void CrashReports::Custom(std::string_view type, std::string_view message, std::string_view stack) {
    Report(std::string(type) + ": " + std::string(message) + (stack.empty() ? "" : "\n") +
           std::string(stack));
}

void CrashReports::SetKey(std::string_view key, std::string_view value) {
    auto& keys = Static<Keys>();
    std::lock_guard guard(keys.lock);
    keys.values.Set(std::string(key), std::string(value));
}
void CrashReports::SetUserId(std::string_view id) {
    SetKey("user", id);
}

std::string StackText() {
    void* addresses[k_deepestStack];
    int count = backtrace(addresses, k_deepestStack);
    thread_local Map<void*, std::string> names;  // finding one takes long
    std::string text;
    for (int i = 1; i < count; ++i) {  // skipping this function
        std::string& name = names.GetOrAdd(addresses[i]);
        Dl_info info{};
        if (name.empty())
            name = dladdr(addresses[i], &info) && info.dli_sname ? Demangled(info.dli_sname)
                                                                 : "an unnamed function";
        text += (text.empty() ? "  at " : "\n  at ") + name;
    }
    return text;
}
