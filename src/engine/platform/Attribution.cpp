#include "engine/platform/Attribution.h"

#include "engine/core/Log.h"

void Attribution::SetCustomerId(std::string_view) {
    LogInfo("attribution: the customer is known");  // the id doesn't belong in the log
}

void Attribution::Send(std::string_view event, const Map<std::string, std::string>& values) {
    std::string names;  // the values can be receipts
    for (const auto& entry : values) names += (names.empty() ? "" : ", ") + entry.key;
    LogInfo("attribution: " + std::string(event) + " with " + names);
}
