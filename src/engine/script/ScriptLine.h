#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/MathTypes.h"

/// A line of a play script, read word by word. Throws `FormatError` when something else was to stand there.
class ScriptLine {
public:
    explicit ScriptLine(std::string_view line);

    bool IsDone() const { return m_at == m_words.size(); }
    std::string Word();
    double Number();
    /// A place to touch: two numbers, a word of `AddPlace` with those behind it, or the name of a node of the
    /// interface, which must be there for a finger. In pixels from the lower left of the window.
    Vector2 Place();
    std::vector<std::string> Rest();

    /// "cell 10 5" is a place once a folder has said what "cell" with two more words means. It gives a point
    /// of the window, in pixels, and throws for what is not there.
    using PlaceOf = Vector2 (*)(const std::vector<std::string>& words);
    static void AddPlace(std::string_view word, size_t words, PlaceOf place);

private:
    std::vector<std::string> m_words;
    size_t m_at = 0;
};
