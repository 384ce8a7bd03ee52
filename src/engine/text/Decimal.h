#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A decimal number that keeps its form: 4.990 stays 4.990. For prices.
class Decimal {
public:
    Decimal() = default;
    Decimal(int value) : m_units(value) {}
    /// Uses the digits of the number's shortest text.
    explicit Decimal(double value);
    static std::optional<Decimal> Parse(std::string_view text);

    std::string Text() const;
    double ToDouble() const;
    Decimal operator*(int factor) const;  // throws `RangeError` if it doesn't fit
    /// To the nearest whole number; exact halves to the even one.
    int64_t Rounded() const;

    friend bool operator==(Decimal a, Decimal b);  // ignores differences in scale

private:
    int64_t m_units = 0;
    int m_scale = 0;  // digits after the point, 0 to 18
};
