#pragma once
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The names and values of an enum, in the order of its definition.
class EnumInfo {
public:
    struct Value {
        std::string name;
        long long value;
    };

    /// Reads the text between the braces of the definition: "NONE, A = 5, B".
    EnumInfo(std::string_view name, std::string_view definition);

    const std::string& Name() const { return m_name; }
    const std::vector<Value>& Values() const { return m_values; }
    /// The name of a value; its number if it has no name; for flags, the names joined by ", ".
    std::string Text(long long value, bool flags = false) const;
    /// An exact name, a number, or a comma-separated list of those.
    std::optional<long long> Parse(std::string_view text) const;

private:
    const Value* Find(std::string_view name) const;

    std::string m_name;
    std::vector<Value> m_values;
};

/// Defines an enum whose names are known at run time: `ENUM(ColorID, NONE, RED, BLUE = 5)`.
#define ENUM(Name, ...)                                  \
    enum class Name : int { __VA_ARGS__ };               \
    inline const EnumInfo& EnumInfoOf(Name) {            \
        static const EnumInfo info(#Name, #__VA_ARGS__); \
        return info;                                     \
    }
/// The same inside a class.
#define ENUM_IN_CLASS(Name, ...)                         \
    enum class Name : int { __VA_ARGS__ };               \
    friend const EnumInfo& EnumInfoOf(Name) {            \
        static const EnumInfo info(#Name, #__VA_ARGS__); \
        return info;                                     \
    }

template <class E>
concept NamedEnum = requires(E value) { EnumInfoOf(value); };

template <NamedEnum E>
std::string EnumText(E value) {
    return EnumInfoOf(E()).Text((long long)value);
}
/// Has GoogleTest show names instead of bytes.
template <NamedEnum E>
void PrintTo(const E& value, std::ostream* out) {
    *out << EnumText(value);
}
template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view text) {
    auto value = EnumInfoOf(E()).Parse(text);
    return value ? std::optional(E(*value)) : std::nullopt;
}
