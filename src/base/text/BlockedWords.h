#pragma once
#include <set>
#include <string>
#include <string_view>

/// The words that no name may hold: the packaged text "BadWords", one a line.
struct BlockedWords {
    BlockedWords();
    static const BlockedWords& Get();

    /// The length of the shortest word that begins there; 0 when none does.
    size_t LengthAt(std::u32string_view lowerCaseText, size_t start) const;

private:
    std::set<std::u32string, std::less<>> m_words;
    size_t m_longest = 0;
};
