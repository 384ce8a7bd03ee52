#pragma once
#include <optional>
#include <string>

/// What came of a call to the server: an answer, or why there is none. An error counts even when its text is
/// empty. A server that had nothing to say gives neither.
template <class T, class E = std::string>
struct Outcome {
    std::optional<T> answer;
    std::optional<E> error;
};
