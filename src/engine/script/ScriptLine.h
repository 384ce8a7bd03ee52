#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/MathTypes.h"

/// A line of a play script, read word by word. Throws `FormatError` if a word isn't what is expected.
class ScriptLine {
public:
    explicit ScriptLine(std::string_view line);

    bool IsDone() const { return m_at == m_words.size(); }
    std::string Word();
    double Number();
    /// A place to touch: two numbers, a word registered with `AddPlace` and its arguments, or the name of a
    /// node in the interface that a finger can reach. In pixels from the lower left of the window.
    Vector2 Place();
    std::vector<std::string> Rest();

    /// "cell 10 5" is a place once a folder has registered "cell" with two arguments. The function returns a
    /// point in the window, in pixels, and throws if the place doesn't exist.
    using PlaceOf = Vector2 (*)(const std::vector<std::string>& words);
    static void AddPlace(std::string_view word, size_t words, PlaceOf place);

private:
    std::vector<std::string> m_words;
    size_t m_at = 0;
};
