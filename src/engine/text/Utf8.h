#pragma once
#include <string>
#include <string_view>

/// Removes the first character from a text that isn't empty, and returns it. Bytes that aren't UTF-8 give
/// U+FFFD, one at a time.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
/// Makes it a single line: one blank between words, none around them, and no invisible characters.
std::string AsLine(std::string_view text);
/// The lowercase form of a capital letter, in any script.
char32_t LowerCase(char32_t character);
