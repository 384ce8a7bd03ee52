#include "core/app/Faults.h"

#include <string>
#include <typeinfo>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"

void ReportFault(std::string_view message) {
    if (Build::IsDevelopment()) LogRepeatedError(std::string(message), &StackText);
}

void ReportFault(const std::exception& error, std::string_view message) {
    std::string type = Demangled(typeid(error).name());
    std::string text = message.empty() ? error.what() : std::string(message) + " " + error.what();
    if (Build::IsDevelopment())
        LogRepeatedError(type + ": " + text, &StackText);
    else
        CrashReports::Custom(type, text, StackText());
}
