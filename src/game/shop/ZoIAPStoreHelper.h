#pragma once
#include <algorithm>
#include <string>
#include <vector>

struct ZoIAPStoreHelper {
    /// Catalogue rows with tags only apply to this game if "default" is among them.
    static bool IsValidTag(const std::vector<std::string>& tags) {
        return tags.empty() || std::ranges::count(tags, "default") > 0;
    }
};
