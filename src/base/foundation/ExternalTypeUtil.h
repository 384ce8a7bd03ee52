#pragma once
#include <optional>

#include "foundation/Ranges.h"

/// Builds ranges from two cells of a table: none without the first, and a single number without the second.
/// Given; nothing in the game uses it.
struct ExternalTypeUtil {
    static std::optional<RangeF> NewRangeF(std::optional<float> min, std::optional<float> max = {}) {
        return min ? std::optional(RangeF{*min, max.value_or(*min)}) : std::nullopt;
    }
    static std::optional<RangeI> NewRangeI(std::optional<int> min, std::optional<int> max = {}) {
        return min ? std::optional(RangeI{*min, max.value_or(*min)}) : std::nullopt;
    }
};
