#include "text/BadWordsDetection.h"

#include <algorithm>

#include "engine/text/Utf8.h"
#include "text/BlockedWords.h"

namespace {
/// Punctuation, Greek, and symbols that players put between letters: first and last of each range.
constexpr char32_t k_toSkip[][2] = {
    {0x09, 0x0a},     {0x0d, 0x0d},     {0x20, 0x2f},     {0x3a, 0x40},     {0x5b, 0x60},
    {0x7b, 0x7e},     {0xa4, 0xa4},     {0xa7, 0xa8},     {0xb0, 0xb1},     {0xb7, 0xb7},
    {0xd7, 0xd7},     {0xf7, 0xf7},     {0x2c9, 0x2c9},   {0x391, 0x3a1},   {0x3a3, 0x3a9},
    {0x3b1, 0x3c1},   {0x3c3, 0x3c9},   {0x2014, 0x2016}, {0x2018, 0x2019}, {0x201c, 0x201d},
    {0x2026, 0x2026}, {0x2030, 0x2030}, {0x203b, 0x203b}, {0x20ac, 0x20ac}, {0x2103, 0x2103},
    {0x2116, 0x2116}, {0x2160, 0x216b}, {0x2190, 0x2193}, {0x2208, 0x2208}, {0x220f, 0x220f},
    {0x2211, 0x2211}, {0x221a, 0x221a}, {0x221d, 0x221e}, {0x2220, 0x2220}, {0x2225, 0x2225},
    {0x2227, 0x222b}, {0x222e, 0x222e}, {0x2234, 0x2237}, {0x223d, 0x223d}, {0x2248, 0x2248},
    {0x224c, 0x224c}, {0x2260, 0x2261}, {0x2264, 0x2265}, {0x226e, 0x226f}, {0x2299, 0x2299},
    {0x22a5, 0x22a5}, {0x2312, 0x2312}, {0x2500, 0x250e}, {0x2510, 0x254b}, {0x25a0, 0x25a1},
    {0x25b2, 0x25b3}, {0x25c6, 0x25c7}, {0x25cb, 0x25cb}, {0x25ce, 0x25cf}, {0x2605, 0x2606},
    {0x2640, 0x2640}, {0x2642, 0x2642}, {0x3001, 0x3003}, {0x3005, 0x3005}, {0x3008, 0x3011},
    {0x3013, 0x3017}, {0xfe3f, 0xfe3f}, {0xff01, 0xff03}, {0xff06, 0xff09}, {0xff0b, 0xff0f},
    {0xff1a, 0xff20}, {0xff3b, 0xff3d}, {0xff3f, 0xff40}, {0xff5b, 0xff5e}, {0xffe3, 0xffe3},
    {0xffe5, 0xffe5},
};
bool IsSkipped(char32_t character) {
    return std::ranges::any_of(k_toSkip,
                               [&](auto& run) { return run[0] <= character && character <= run[1]; });
}
}  // namespace

BadWordsDetection::Essential BadWordsDetection::Essence(std::string_view text) {
    Essential essence;
    for (size_t place = 0; !text.empty(); ++place) {
        char32_t character = TakeCharacter(text);
        if (IsSkipped(character)) continue;
        essence.letters += LowerCase(character);
        essence.places.push_back(place);
    }
    return essence;
}

Map<size_t, size_t> BadWordsDetection::DetectBadWords(std::u32string_view letters) {
    Map<size_t, size_t> words;
    for (size_t i = 0; i < letters.size(); ++i)
        if (size_t length = BlockedWords::Get().LengthAt(letters, i)) words.Add(i, length);
    return words;
}

std::string BadWordsDetection::Filter(std::string_view text, char mask) {
    Essential essence = Essence(text);
    std::vector<size_t> masked;
    for (const auto& [start, length] : DetectBadWords(essence.letters))
        for (size_t i = start; i < start + length; ++i) masked.push_back(essence.places[i]);
    std::string result;
    for (size_t place = 0; !text.empty(); ++place) {
        char32_t character = TakeCharacter(text);
        AppendCharacter(result,
                        std::ranges::find(masked, place) == masked.end() ? character : char32_t(mask));
    }
    return result;
}
