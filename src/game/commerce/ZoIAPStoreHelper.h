#pragma once
#include <algorithm>
#include <string>
#include <vector>

struct ZoIAPStoreHelper {
    /// Rows of the catalogues that have tags are meant for this game only with "default" among them.
    static bool IsValidTag(const std::vector<std::string>& tags) {
        return tags.empty() || std::ranges::count(tags, "default") > 0;
    }
};
