#pragma once
#include <string>
#include <string_view>

#include "engine/core/Task.h"

/// Switches that only a developer's device turns on; everybody else's are off. Scripts and tests set them.
struct DeveloperSwitches {
    /// Ends in the next frame, when they can be read.
    static Task<> Load();
    static bool Get(std::string_view name);
    static void Set(std::string_view name, bool on);
    /// Whether the process has loaded that part of a developer's companion: the symbol of a library.
    static bool HasClass(const std::string& name);
};
