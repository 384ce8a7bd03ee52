#include "services/analytics/AbstractAnalyticsAdapter.h"

#include "core/app/Context.h"
#include "engine/core/JsonCodec.h"
#include "engine/text/Format.h"

LogWriter AbstractAnalyticsAdapter::Logger() const {
    return ZoLogger::GetLogWriter(Demangled(typeid(*this).name()));
}

AbstractAnalyticsAdapter::Found AbstractAnalyticsAdapter::ReadConfig(std::string_view key,
                                                                     const TypeInfo& type, void* value,
                                                                     ConfigOptions options) const {
    Json json = Context::GetData("AnalyticsService", key);
    if (json.IsNone()) {
        if (!CheckOption(options, ConfigOptions::Required)) return Found::Nothing;
        Logger().Critical(
            Format("The context does not contain mandotary property '{0}'. Analytics Service will "
                   "not be initialized.",
                   key));
        return Found::Fault;
    }
    JsonReader reader;
    reader.Read(json, type, value);
    if (reader.problems.empty() || CheckOption(options, ConfigOptions::Nullable)) return Found::Value;
    Logger().Critical(
        Format("The context does not contain a valid {0}. It should be type of {1}.", key, type.name));
    return Found::Fault;
}
