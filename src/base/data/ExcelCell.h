#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/GlobalHelpers.h"
#include "foundation/Ranges.h"

/// The text of one cell of a designers' table, and its conversions. A text that can't be converted is
/// reported to the developers and returns a neutral value. A cell of a row that is being read is valid until
/// the next row is read; a copy keeps its own text.
class ExcelCell {
public:
    ExcelCell() = default;
    explicit ExcelCell(std::string_view text) { Reset(text); }
    ExcelCell(const ExcelCell& other) { *this = other; }
    ExcelCell& operator=(const ExcelCell& other) {
        Reset(other.m_text);
        return *this;
    }

    std::string String() const { return std::string(m_text); }
    std::string_view View() const { return m_text; }
    std::string StringNoSpaces() const;
    bool HasValue() const { return !m_text.empty(); }
    int Int32() const;
    int64_t Int64() const;
    float Float() const;
    bool Bool() const;
    std::optional<::RangeI> RangeI() const;  // "3" or "2,5"
    std::optional<::RangeF> RangeF() const;
    std::optional<std::vector<std::string>> StringArray() const;  // "a, b"
    template <NamedEnum T>
    T Enum() const {
        return GlobalHelpers::GetEnumValue<T>(m_text);
    }
    std::string GetTracePath() const { return String() + "\n 表头:(unknown)\n"; }

    /// Replaces the cell's text, and keeps its own copy.
    void Reset(std::string_view text) {
        std::string own(text);
        m_own = std::move(own);
        m_text = m_own;
    }

private:
    friend class ExcelTextDatabase;
    void PointTo(std::string_view text) { m_text = text; }
    template <class Int>
    Int Whole() const;

    std::string_view m_text;
    std::string m_own;
};
