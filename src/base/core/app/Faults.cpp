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
    std::string text = error.what();
    if (Build::IsDevelopment()) {
        if (!message.empty()) text = "Exception: " + text + "\n\n" + std::string(message);
        return LogRepeatedError(text, &StackText);
    }
    if (!message.empty()) text = std::string(message) + " " + text;
    CrashReports::Custom(Demangled(typeid(error).name()), text, StackText());
}
