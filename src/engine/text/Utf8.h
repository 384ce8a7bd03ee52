#pragma once
#include <string>
#include <string_view>

/// Takes the first character off a text that is not empty. Bytes that are no UTF-8 give U+FFFD, one at a
/// time.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
/// A single line: one blank between words, none around them, and nothing that nobody sees.
std::string AsLine(std::string_view text);
/// The small letter of a capital, in any script.
char32_t LowerCase(char32_t character);
