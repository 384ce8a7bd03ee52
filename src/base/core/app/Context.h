#pragma once
#include <string>
#include <string_view>

#include "engine/core/Json.h"

/// Named settings of services and features: contexts, each with its keys. Written at startup and by the
/// server's remote settings.
struct Context {
    /// Does nothing if it exists, unless it is to be replaced.
    static void CreateContext(const std::string& context, bool replace = false);
    /// Creates the context if needed. An existing value is kept, unless it is to be updated.
    static void PutData(const std::string& context, const std::string& key, Json value, bool update = false);
    /// None for a value that was never put.
    static Json GetData(std::string_view context, std::string_view key);
    static bool ContainsData(std::string_view context, std::string_view key) {
        return !GetData(context, key).IsNone();
    }
    static bool HasContext(std::string_view context);
    static void RemoveData(std::string_view context, std::string_view key);
};
