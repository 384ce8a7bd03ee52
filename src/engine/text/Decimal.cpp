#include "engine/text/Decimal.h"

#include <cstdlib>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/text/Numbers.h"

namespace {
constexpr int k_longestScale = 18;

int64_t PowerOfTen(int power) {
    int64_t value = 1;
    while (power-- > 0) value *= 10;
    return value;
}
}  // namespace

Decimal::Decimal(double value) {
    // Numbers wider than any price lose their last digits.
    auto exact = Parse(ToText(value));
    if (!exact) exact = Parse(FixedText(value, 6));
    if (!exact) throw RangeError(ToText(value) + " does not fit a decimal number");
    *this = *exact;
}

std::optional<Decimal> Decimal::Parse(std::string_view text) {
    std::string digits(Trimmed(text));
    Decimal value;
    if (size_t point = digits.find('.'); point != digits.npos) {
        digits.erase(point, 1);
        value.m_scale = int(digits.size() - point);
    }
    auto units = TryParse<int64_t>(digits);
    if (!units || value.m_scale > k_longestScale) return {};
    value.m_units = *units;
    return value;
}

std::string Decimal::Text() const {
    std::string text = std::to_string(m_units);
    if (m_scale == 0) return text;
    size_t sign = m_units < 0;
    if (text.size() - sign <= size_t(m_scale)) text.insert(sign, m_scale + 1 - (text.size() - sign), '0');
    text.insert(text.size() - m_scale, 1, '.');
    return text;
}

double Decimal::ToDouble() const {
    return double(m_units) / double(PowerOfTen(m_scale));
}

Decimal Decimal::operator*(int factor) const {
    Decimal product = *this;
    if (__builtin_mul_overflow(m_units, factor, &product.m_units))
        throw RangeError("a decimal number got too large");
    return product;
}

int64_t Decimal::Rounded() const {
    int64_t one = PowerOfTen(m_scale);
    int64_t whole = m_units / one, rest = std::abs(m_units % one);
    bool away = rest > one - rest || (rest == one - rest && whole % 2 != 0);
    return whole + (away ? (m_units < 0 ? -1 : 1) : 0);
}

bool operator==(Decimal a, Decimal b) {
    // Without trailing zeros, equal numbers have the same form.
    for (Decimal* each : {&a, &b})
        while (each->m_scale > 0 && each->m_units % 10 == 0) {
            each->m_units /= 10;
            --each->m_scale;
        }
    return a.m_units == b.m_units && a.m_scale == b.m_scale;
}
