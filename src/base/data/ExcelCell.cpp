#include "data/ExcelCell.h"

#include "core/app/Faults.h"
#include "engine/core/Text.h"
#include "engine/text/Numbers.h"

namespace {
/// One number for both ends, or one for each.
template <class R, class N>
std::optional<R> ParseRange(std::string_view text, const std::string& tooMany, const std::string& failed) {
    if (text.empty()) return {};
    auto parts = Split(text, ',');
    if (parts.size() > 2) {
        ReportFault(tooMany);
        return {};
    }
    auto min = TryParse<N>(parts.front()), max = TryParse<N>(parts.back());
    if (min && max) return R{*min, *max};
    ReportFault(FormatError("no number"), failed);
    return {};
}
}  // namespace

template <class Int>
Int ExcelCell::Whole() const {
    if (m_text.empty()) return 0;
    auto value = TryParse<Int>(m_text);
    if (!value)
        ReportFault(FormatError("no whole number"),
                    "配置表 格式转换错误,尝试转换Int32:\n[" + GetTracePath() + "].");
    return value.value_or(0);
}
int ExcelCell::Int32() const {
    return Whole<int>();
}
int64_t ExcelCell::Int64() const {
    return Whole<int64_t>();
}

std::string ExcelCell::StringNoSpaces() const {
    std::string text = String();
    std::erase(text, ' ');
    return text;
}

float ExcelCell::Float() const {
    if (m_text.empty()) return 0;
    auto value = TryParse<float>(m_text);
    if (!value)
        ReportFault(FormatError("no number"),
                    "Error in ExcelCell::Float().尝试转换float:\n\n   " + GetTracePath() + ".");
    return value.value_or(0);
}

bool ExcelCell::Bool() const {
    std::string text = LowerCase(String());
    return text == "x" || text == "true" || text == "t" || text == "1";
}

std::optional<RangeI> ExcelCell::RangeI() const {
    return ParseRange<::RangeI, int>(
        m_text,
        "Error in ExcelCell::RangeI(). 尝试转换Int区间,数组数量不应大于2:\n\n   " + GetTracePath() + ".",
        "Error in ExcelCell::RangeI(). 尝试转换Int区间失败:\n\n   " + GetTracePath() + ".");
}

std::optional<RangeF> ExcelCell::RangeF() const {
    return ParseRange<::RangeF, float>(
        m_text,
        "Error in ExcelCell::RangeF().尝试装换浮点数区间,数组数量不应大于2:\n\n   " + GetTracePath() + ".",
        "Error in ExcelCell::RangeF(). 尝试转换浮点数区间错误:\n\n   " + GetTracePath() + "(unknown).");
}

std::optional<std::vector<std::string>> ExcelCell::StringArray() const {
    if (m_text.empty()) return {};
    std::vector<std::string> parts;
    for (std::string_view part : Split(m_text, ',')) parts.emplace_back(Trimmed(part, " "));
    return parts;
}
