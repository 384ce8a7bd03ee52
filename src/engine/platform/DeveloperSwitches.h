#pragma once
#include <string>
#include <string_view>

#include "engine/core/Task.h"

/// Switches that are only on for developers' devices. Scripts and tests set them.
struct DeveloperSwitches {
    /// Completes in the next frame, when they can be read.
    static Task<> Load();
    static bool Get(std::string_view name);
    static void Set(std::string_view name, bool on);
    /// Whether the process has loaded that part of a developer's tools: a library symbol.
    static bool HasClass(const std::string& name);
};
