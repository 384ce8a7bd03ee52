#include "engine/text/Utf8.h"

#include <unicode/uchar.h>

#include <utility>

char32_t TakeCharacter(std::string_view& text) {
    constexpr char32_t k_smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    auto first = uint8_t(text[0]);
    size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    char32_t character = length == 1 ? first : first & (0x7f >> length);
    bool isValid = length > 0 && length <= text.size();
    for (size_t i = 1; isValid && i < length; ++i) {
        isValid = uint8_t(text[i]) >> 6 == 2;
        character = character << 6 | (text[i] & 0x3f);
    }
    bool isSurrogate = character >= 0xd800 && character < 0xe000;
    isValid = isValid && character >= k_smallest[length] && character < 0x110000 && !isSurrogate;
    text.remove_prefix(isValid ? length : 1);
    return isValid ? character : 0xfffd;
}

bool IsInvisible(char32_t character) {
    return u_charType(UChar32(character)) == U_FORMAT_CHAR;
}

bool IsMark(char32_t character) {
    return U_GET_GC_MASK(UChar32(character)) & U_GC_M_MASK;
}

bool IsReadLeftwards(std::string_view text) {
    bool isLeftwards = false;
    while (!text.empty()) {
        UCharDirection direction = u_charDirection(UChar32(TakeCharacter(text)));
        if (direction == U_LEFT_TO_RIGHT) return false;
        isLeftwards |= direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
    }
    return isLeftwards;
}

std::string AsLine(std::string_view text) {
    std::string line;
    bool isGap = false;
    while (!text.empty()) {
        char32_t character = TakeCharacter(text);
        if (IsInvisible(character)) continue;
        if (u_isUWhiteSpace(UChar32(character)) || u_iscntrl(UChar32(character))) {
            isGap = !line.empty();
            continue;
        }
        if (std::exchange(isGap, false)) line += ' ';
        AppendCharacter(line, character);
    }
    return line;
}

char32_t LowerCase(char32_t character) {
    return char32_t(u_tolower(UChar32(character)));
}
