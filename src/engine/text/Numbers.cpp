#include "engine/text/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace {
/// The digits in a number's shortest text: 0.DIGITS times ten to the power of `point`.
struct Digits {
    bool isNegative;
    std::string digits;
    int point;

    explicit Digits(const std::string& whole)
        : isNegative(whole.starts_with('-')), digits(whole.substr(isNegative)), point(int(digits.size())) {}
    template <class T>
        requires std::is_floating_point_v<T>
    explicit Digits(T value) : isNegative(value < 0) {
        char text[40];
        char* end =
            std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
        char* exponent = std::find(text, end, 'e');
        point = std::atoi(std::string(exponent + 1, end).c_str()) + 1;
        std::copy_if(text, exponent, std::back_inserter(digits), [](char c) { return c != '.'; });
        if (value == 0) point = 0;
    }

    void RoundTo(int decimals) {
        int kept = point + decimals;
        if (kept >= int(digits.size())) return;
        bool up = kept >= 0 && digits[kept] >= '5';
        digits.resize(std::max(kept, 0));
        if (!up) return;
        while (!digits.empty() && digits.back() == '9') digits.pop_back();
        if (digits.empty()) {
            digits = "1";
            ++point;
        } else {
            ++digits.back();
        }
    }
    bool IsZero() const { return digits.find_first_not_of('0') == digits.npos; }
    char At(int place) const { return place >= 0 && place < int(digits.size()) ? digits[place] : '0'; }
};

template <class T>
std::string NotFinite(T value) {
    return std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
}

template <class T>
std::string Shortest(T value) {
    if (!std::isfinite(value)) return NotFinite(value);
    Digits number(value);
    std::string text = number.isNegative ? "-" : "";
    int count = int(number.digits.size());
    // Whole numbers are written in full as long as all their digits are certain.
    int longest = std::max(count, sizeof(T) == 4 ? 7 : 15);
    if (number.point > longest || number.point < -3) {
        int exponent = number.point - 1;
        text += number.digits[0];
        if (count > 1) text += "." + number.digits.substr(1);
        std::string power = std::to_string(std::abs(exponent));
        return text + (exponent < 0 ? "E-" : "E+") + (power.size() < 2 ? "0" : "") + power;
    }
    if (number.point <= 0) text += "0";
    for (int i = 0; i < number.point; ++i) text += number.At(i);
    if (count > number.point && !number.IsZero()) {
        text += ".";
        for (int i = number.point; i < count; ++i) text += number.At(i);
    }
    return text;
}

std::string Fixed(Digits number, int decimals, bool groups) {
    decimals = std::clamp(decimals, 0, 99);
    number.RoundTo(decimals);
    std::string text = number.isNegative && !number.IsZero() ? "-" : "";
    if (number.point <= 0) text += "0";
    for (int i = 0; i < number.point; ++i) {
        text += number.At(i);
        int left = number.point - 1 - i;
        if (groups && left && left % 3 == 0) text += ",";
    }
    if (decimals) text += ".";
    for (int i = 0; i < decimals; ++i) text += number.At(number.point + i);
    return text;
}

template <class T>
std::optional<T> Read(std::string_view text, bool groups) {
    text = Trimmed(text);
    std::string plain;
    if (groups && text.find(',') != text.npos) {
        std::copy_if(text.begin(), text.end(), std::back_inserter(plain), [](char c) { return c != ','; });
        text = plain;
    }
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    if constexpr (std::is_floating_point_v<T>)
        if (!std::isfinite(value)) return {};  // "inf" and "nan" are words, not numbers
    return value;
}

bool IsWord(std::string_view text, std::string_view word) {
    return std::ranges::equal(text, word, [](char a, char b) { return (a | 32) == b; });
}
}  // namespace

std::string ToText(float value) {
    return Shortest(value);
}
std::string ToText(double value) {
    return Shortest(value);
}
std::string FixedText(float value, int decimals, bool groups) {
    return std::isfinite(value) ? Fixed(Digits(value), decimals, groups) : NotFinite(value);
}
std::string FixedText(double value, int decimals, bool groups) {
    return std::isfinite(value) ? Fixed(Digits(value), decimals, groups) : NotFinite(value);
}
std::string numbers::FixedWhole(const std::string& digits, int decimals, bool groups) {
    return Fixed(Digits(digits), decimals, groups);
}

std::optional<long long> numbers::ReadSigned(std::string_view text, bool groups) {
    return Read<long long>(text, groups);
}
std::optional<unsigned long long> numbers::ReadUnsigned(std::string_view text, bool groups) {
    return Read<unsigned long long>(text, groups);
}
std::optional<double> numbers::ReadDouble(std::string_view text, bool groups) {
    return Read<double>(text, groups);
}
std::optional<float> numbers::ReadFloat(std::string_view text, bool groups) {
    return Read<float>(text, groups);
}
std::optional<bool> numbers::ReadBool(std::string_view text) {
    text = Trimmed(text);
    if (IsWord(text, "true")) return true;
    if (IsWord(text, "false")) return false;
    return {};
}
void numbers::ThrowUnreadable(std::string_view text, const char* typeName) {
    throw FormatError("\"" + std::string(text.substr(0, 100)) + "\" is no " + Demangled(typeName));
}
