#include "text/BlockedWords.h"

#include <algorithm>

#include "engine/core/Static.h"
#include "engine/core/Text.h"
#include "engine/files/Resources.h"
#include "text/BadWordsDetection.h"

BlockedWords::BlockedWords() {
    std::string text = Resources::Load("BadWords", Resources::k_text).value_or("");
    for (std::string_view line : Split(text, '\n')) {
        std::u32string word = BadWordsDetection::Essence(line).letters;
        if (word.empty()) continue;
        m_longest = std::max(m_longest, word.size());
        m_words.insert(std::move(word));
    }
}

const BlockedWords& BlockedWords::Get() {
    return Static<BlockedWords>();
}

size_t BlockedWords::LengthAt(std::u32string_view text, size_t start) const {
    size_t longest = std::min(m_longest, text.size() - start);
    for (size_t length = 1; length <= longest; ++length)
        if (m_words.contains(text.substr(start, length))) return length;
    return 0;
}
