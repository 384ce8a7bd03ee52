#include "engine/text/Format.h"

#include <algorithm>

#include "engine/text/DateTime.h"
#include "engine/text/Decimal.h"

namespace {
bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

std::string AtLeast(std::string number, size_t digits) {
    size_t sign = number.starts_with('-');
    if (number.size() - sign < digits) number.insert(sign, digits - (number.size() - sign), '0');
    return number;
}

/// The requested number of decimals, grouping, and minimum digits before the point.
struct NumberFormat {
    int decimals = 0;
    bool groups = false;
    int wholeDigits = 0;
    bool isKnown = false;

    explicit NumberFormat(std::string_view format) {
        if (format.empty()) return;
        int digits = TryParse<int>(format.substr(1)).value_or(-1);
        char letter = format[0];
        if (std::string_view("nNfF").find(letter) != std::string_view::npos) {
            isKnown = format.size() == 1 || digits >= 0;
            decimals = format.size() == 1 ? 2 : digits;
            groups = letter == 'n' || letter == 'N';
        } else if (letter == 'D' || letter == 'd') {
            isKnown = format.size() == 1 || digits >= 0;
            wholeDigits = std::max(digits, 0);
        } else if (format.ends_with('d')) {
            wholeDigits = TryParse<int>(format.substr(0, format.size() - 1)).value_or(0);
            isKnown = wholeDigits > 0;
        } else if (format.find_first_not_of("0.") == format.npos && std::ranges::count(format, '.') <= 1) {
            size_t point = std::min(format.find('.'), format.size());
            isKnown = true;
            wholeDigits = int(point);
            decimals = int(format.size() - std::min(point + 1, format.size()));
        }
        wholeDigits = std::min(wholeDigits, 99);
    }

    template <class T>
    std::string Apply(const T& number) const {
        std::string text = FixedText(number, decimals, groups);
        if (wholeDigits < 2) return text;
        size_t point = std::min(text.find('.'), text.size());
        return AtLeast(text.substr(0, point), size_t(wholeDigits)) + text.substr(point);
    }
};
}  // namespace

FormatValue::FormatValue(const Decimal& value) : m_kind(Kind::Text), m_text(value.Text()) {}

std::string FormatValue::Text(std::string_view format) const {
    NumberFormat number(m_kind == Kind::Text || m_kind == Kind::Date ? "" : format);
    switch (m_kind) {
        case Kind::Text: return m_text;
        case Kind::Date: return format.empty() ? m_date->Text() : m_date->Text(format);
        case Kind::Whole:
            if (!number.isKnown) return m_text;
            return m_text[0] == '-' ? number.Apply(Parse<long long>(m_text))
                                    : number.Apply(Parse<unsigned long long>(m_text));
        case Kind::Float: return number.isKnown ? number.Apply(float(m_number)) : ToText(float(m_number));
        case Kind::Double: return number.isKnown ? number.Apply(m_number) : ToText(m_number);
    }
    return {};
}

std::string FormatValues(std::string_view pattern, const FormatValue* values, int count) {
    std::string text;
    for (size_t i = 0; i < pattern.size();) {
        std::string_view rest = pattern.substr(i);
        if (rest.starts_with("{{") || rest.starts_with("}}")) {
            text += rest[0];
            i += 2;
            continue;
        }
        size_t end = rest[0] == '{' ? rest.find('}') : rest.npos;
        if (end != rest.npos) {
            std::string_view inside = rest.substr(1, end - 1);
            size_t colon = std::min(inside.find(':'), inside.size());
            auto index =
                !inside.empty() && IsDigit(inside[0]) ? TryParse<int>(inside.substr(0, colon)) : std::nullopt;
            if (index && *index < count) {
                text += values[*index].Text(inside.substr(std::min(colon + 1, inside.size())));
                i += end + 1;
                continue;
            }
        }
        text += rest[0];
        ++i;
    }
    return text;
}
