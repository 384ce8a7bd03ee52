#pragma once
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

// Numbers and their text, the same in every language: "." before the decimals, "," between groups of digits.

/// The shortest text that reads back as the same number: "0.1", "5", "1E-05", "1.5E+20".
std::string ToText(float value);
std::string ToText(double value);
/// "True" or "False".
template <std::same_as<bool> T>
std::string ToText(T value) {
    return value ? "True" : "False";
}
template <std::integral T>
    requires(!std::same_as<T, bool>)
std::string ToText(T value) {
    return std::to_string(value);
}

/// With that many decimals, exact halves rounded away from zero, as people do; with groups "1,234.50".
std::string FixedText(float value, int decimals, bool groups = false);
std::string FixedText(double value, int decimals, bool groups = false);
template <std::integral T>
std::string FixedText(T value, int decimals, bool groups = false);

namespace numbers {
std::string FixedWhole(const std::string& digits, int decimals, bool groups);
std::optional<long long> ReadSigned(std::string_view text, bool groups);
std::optional<unsigned long long> ReadUnsigned(std::string_view text, bool groups);
std::optional<double> ReadDouble(std::string_view text, bool groups);
std::optional<float> ReadFloat(std::string_view text, bool groups);
std::optional<bool> ReadBool(std::string_view text);
[[noreturn]] void ThrowUnreadable(std::string_view text, const char* typeName);
}  // namespace numbers

template <std::integral T>
std::string FixedText(T value, int decimals, bool groups) {
    return numbers::FixedWhole(std::to_string(value), decimals, groups);
}

/// Parses a text that is a number (or "true", "false") as a whole, ignoring surrounding blanks; none if it
/// isn't, or doesn't fit. Commas between the digits are accepted on request.
template <class T>
std::optional<T> TryParse(std::string_view text, bool groups = false) {
    if constexpr (std::same_as<T, bool>) {
        return numbers::ReadBool(text);
    } else if constexpr (std::same_as<T, float>) {
        return numbers::ReadFloat(text, groups);
    } else if constexpr (std::same_as<T, double>) {
        return numbers::ReadDouble(text, groups);
    } else if constexpr (std::is_signed_v<T>) {
        auto number = numbers::ReadSigned(text, groups);
        return number && T(*number) == *number ? std::optional(T(*number)) : std::nullopt;
    } else {
        auto number = numbers::ReadUnsigned(text, groups);
        return number && T(*number) == *number ? std::optional(T(*number)) : std::nullopt;
    }
}
/// The same, but throws `FormatError` instead of returning none.
template <class T>
T Parse(std::string_view text, bool groups = false) {
    auto value = TryParse<T>(text, groups);
    if (!value) numbers::ThrowUnreadable(text, typeid(T).name());
    return *value;
}
