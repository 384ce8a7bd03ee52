#include "foundation/logging/LoggerManager.h"

#include "core/app/SROptions.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "foundation/logging/NetworkLogSink.h"

namespace {
struct State {
    LoggerManager::Addresses addresses;
    Shared<const LoggerFactory> factory;
    CategoryLogger global;
};
State& Get() {
    return Static<State>();
}
}  // namespace

void LoggerManager::Init(Addresses addresses) {
    Get().addresses = std::move(addresses);
    UpdateLoggerFactory();
}

void LoggerManager::AppendUrl(const LogEventId& event, const std::string& address) {
    int index = NetWorkEventID.number - event.number;
    if (index < 0 || index >= k_events) return;
    Get().addresses[size_t(index)].push_back(address);
    UpdateLoggerFactory();
}

void LoggerManager::UpdateLoggerFactory() {
    std::vector<Shared<LogSink>> sinks = {Make<NetworkLogSink>(Get().addresses)};
    if (GameDebugHelper::S().isDebugMode) sinks.push_back(Make<ConsoleSink>());
    Get().factory = Make<LoggerFactory>(std::move(sinks));
    Get().global = GetLogger("Global");
}

const CategoryLogger& LoggerManager::Logger() {
    return Get().global;
}
CategoryLogger LoggerManager::GetLogger(std::string_view category) {
    return CategoryLogger(Get().factory, category);
}
void LoggerManager::SetPlayer(std::optional<std::string> (*userId)()) {
    Static<NetworkLogSink::Queue>().userId = userId;
}

void AnalyticsUtils::Debug2ServerTimeStamp(std::string_view text) {
    LoggerManager::GetLogger<AnalyticsUtils>().Debug(
        std::string(text) + "_<" + ToText(float(Time::Reading())) + ">", LoggerManager::NetWorkActionID);
}
void AnalyticsUtils::Debug2ServerTimeStamp(std::string_view format, const FormatValue& argument) {
    Debug2ServerTimeStamp(FormatValues(format, &argument, 1));
}
