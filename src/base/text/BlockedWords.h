#pragma once
#include <set>
#include <string>
#include <string_view>

/// The words that names must not contain: the packaged text "BadWords", one per line.
struct BlockedWords {
    BlockedWords();
    static const BlockedWords& Get();

    /// Returns the length of the shortest blocked word that begins there; 0 if none does.
    size_t LengthAt(std::u32string_view lowerCaseText, size_t start) const;

private:
    std::set<std::u32string, std::less<>> m_words;
    size_t m_longest = 0;
};
