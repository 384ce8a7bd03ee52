#pragma once
#include <string>
#include <string_view>

/// Removes the first character from a text that isn't empty, and returns it. Bytes that aren't UTF-8 give
/// U+FFFD, one at a time.
char32_t TakeCharacter(std::string_view& text);
inline void AppendCharacter(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += char(character);
        return;
    }
    int rest = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    text += char((0xff00 >> (rest + 1) & 0xff) | character >> 6 * rest);
    while (rest-- > 0) text += char(0x80 | (character >> 6 * rest & 0x3f));
}
/// Whether it only affects its neighbours, such as the joiners within some emoji.
bool IsInvisible(char32_t character);
/// Whether it is drawn as a part of the letter before it, like accents and the vowel signs of Hindi.
bool IsMark(char32_t character);
/// Whether it is read from right to left: all its letters are Hebrew or Arabic. A sentence of the game isn't,
/// even if it begins with such a name.
bool IsReadLeftwards(std::string_view text);
/// Makes it a single line: one blank between words, none around them, and no invisible characters.
std::string AsLine(std::string_view text);
/// The lowercase form of a capital letter, in any script.
char32_t LowerCase(char32_t character);
