#pragma once
#include <optional>
#include <string>

/// The result of a call to the server: an answer, or the reason why there is none. An error counts even if
/// its text is empty. If the server had nothing to say, there is neither.
template <class T, class E = std::string>
struct Outcome {
    std::optional<T> answer;
    std::optional<E> error;
};
