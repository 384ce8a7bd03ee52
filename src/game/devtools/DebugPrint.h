#pragma once
#include "core/app/DEBUG.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

/// A line in the log while a developer has its switch on: `DebugPrint(&DEBUG::LogRecipes, "{0} ...", name)`.
template <class... T>
void DebugPrint(bool DEBUG::*isOn, const char* pattern, const T&... values) {
    if (DEBUG::S().*isOn) LogInfo(Format(pattern, values...));
}
