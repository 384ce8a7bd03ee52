#pragma once
#include <string>
#include <string_view>

#include "engine/core/Enum.h"
#include "engine/text/Numbers.h"

class DateTime;
class Decimal;

/// A value for a pattern's placeholder.
class FormatValue {
public:
    FormatValue(std::string_view text) : m_kind(Kind::Text), m_text(text) {}
    FormatValue(const std::string& text) : FormatValue(std::string_view(text)) {}
    FormatValue(const char* text) : FormatValue(std::string_view(text)) {}
    FormatValue(float value) : m_kind(Kind::Float), m_number(value) {}
    FormatValue(double value) : m_kind(Kind::Double), m_number(value) {}
    FormatValue(const DateTime& date) : m_kind(Kind::Date), m_date(&date) {}
    FormatValue(const Decimal& value);
    template <std::integral T>
    FormatValue(T value) : m_kind(std::same_as<T, bool> ? Kind::Text : Kind::Whole), m_text(ToText(value)) {}
    template <NamedEnum E>
    FormatValue(E value) : m_kind(Kind::Text), m_text(EnumText(value)) {}

    /// The format is what follows the colon in a placeholder, or empty.
    std::string Text(std::string_view format) const;

private:
    enum class Kind { Text, Whole, Float, Double, Date } m_kind;
    std::string m_text;
    double m_number = 0;
    const DateTime* m_date = nullptr;
};

/// The pattern with its placeholders filled in. Translators write the patterns, so nothing fails: a
/// placeholder without a value stays as it is, a value without a placeholder is ignored, "{{" gives a brace.
///
///     {0}      as `ToText` writes it
///     {0:D}    a whole number; {0:D2} and {0:2d} with at least two digits
///     {0:n0}   1,235
///     {0:N2}   1,234.50
///     {0:F2}   1234.50
///     {0:0.0}  1234.5
///     {0:yyyy-MM-dd HH:mm:ss}  a date, see `DateTime::Text`
std::string FormatValues(std::string_view pattern, const FormatValue* values, int count);

template <class... T>
std::string Format(std::string_view pattern, const T&... values) {
    const FormatValue all[] = {FormatValue(values)..., FormatValue("")};
    return FormatValues(pattern, all, sizeof...(values));
}
