#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A decimal number as it was written: 4.990 stays 4.990. For prices.
class Decimal {
public:
    Decimal() = default;
    Decimal(int value) : m_units(value) {}
    /// The digits that the number's shortest text has.
    explicit Decimal(double value);
    static std::optional<Decimal> Parse(std::string_view text);

    std::string Text() const;
    double ToDouble() const;
    Decimal operator*(int factor) const;  // throws `RangeError` when it does not fit
    /// To the nearest whole number, an exact half to the even one.
    int64_t Rounded() const;

    friend bool operator==(Decimal a, Decimal b);  // whatever their scales

private:
    int64_t m_units = 0;
    int m_scale = 0;  // digits behind the point, 0 to 18
};
