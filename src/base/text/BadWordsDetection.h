#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Map.h"

/// Finds blocked words in names, in any script and case, and with any symbols between their letters.
struct BadWordsDetection {
    static bool IsExistBadWords(std::string_view text) {
        return DetectBadWords(Essence(text).letters).Count() > 0;
    }
    /// Returns the text with each letter of a blocked word replaced by the mask.
    static std::string Filter(std::string_view text, char mask);

    /// The part of a text that is compared: lower-case letters and digits, without the symbols between them.
    struct Essential {
        std::u32string letters;
        std::vector<size_t> places;  // the index of each letter in the text
    };
    static Essential Essence(std::string_view text);
    /// The lengths of the blocked words by where they begin; words may overlap.
    static Map<size_t, size_t> DetectBadWords(std::u32string_view letters);
};
