#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Map.h"

/// Finds blocked words in names of any script, in any case, and whatever symbols stand between their letters.
struct BadWordsDetection {
    static bool IsExistBadWords(std::string_view text) {
        return DetectBadWords(Essence(text).letters).Count() > 0;
    }
    /// The text with the mask in place of each letter of a blocked word.
    static std::string Filter(std::string_view text, char mask);

    /// What a text is compared by: small letters and digits without the symbols between them.
    struct Essential {
        std::u32string letters;
        std::vector<size_t> places;  // of each letter, among all characters of the text
    };
    static Essential Essence(std::string_view text);
    /// The lengths of the blocked words in them by where they begin; words may overlap.
    static Map<size_t, size_t> DetectBadWords(std::u32string_view letters);
};
