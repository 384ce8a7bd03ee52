#include "engine/core/Enum.h"

#include <charconv>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace {
std::optional<long long> Number(std::string_view text) {
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    int base = 10;
    if (text.starts_with("0x")) {
        base = 16;
        text.remove_prefix(2);
    }
    unsigned long long value;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    return (long long)(negative ? -value : value);
}
}  // namespace

EnumInfo::EnumInfo(std::string_view name, std::string_view definition) : m_name(name) {
    long long next = 0;
    for (std::string_view part : Split(definition, ',')) {
        if (Trimmed(part).empty()) continue;  // after the last comma
        size_t equals = part.find('=');
        if (equals != part.npos) {
            // An expression of names and numbers, joined by | or <<.
            next = 0;
            for (std::string_view term : Split(part.substr(equals + 1), '|')) {
                size_t shift = term.find("<<");
                auto factor = Parse(Trimmed(term.substr(0, shift)));
                auto places = shift == term.npos ? 0 : Number(Trimmed(term.substr(shift + 2)));
                if (!factor || !places)
                    throw FormatError("enum " + m_name + ": can't read " + std::string(part));
                next |= *factor << *places;
            }
        }
        m_values.push_back({std::string(Trimmed(part.substr(0, equals))), next++});
    }
}

const EnumInfo::Value* EnumInfo::Find(std::string_view name) const {
    for (const Value& value : m_values)
        if (value.name == name) return &value;
    return nullptr;
}

std::string EnumInfo::Text(long long value, bool flags) const {
    for (const Value& each : m_values)
        if (each.value == value) return each.name;
    if (flags) {
        std::string text;
        long long rest = value;
        for (const Value& each : m_values)
            if (each.value && (value & each.value) == each.value) {
                text += (text.empty() ? "" : ", ") + each.name;
                rest &= ~each.value;
            }
        if (rest == 0 && !text.empty()) return text;
    }
    return std::to_string(value);
}

std::optional<long long> EnumInfo::Parse(std::string_view text) const {
    std::optional<long long> all = 0;
    for (std::string_view part : Split(text, ',')) {
        part = Trimmed(part);
        const Value* value = Find(part);
        auto one = value ? value->value : Number(part);
        all = all && one ? std::optional(*all | *one) : std::nullopt;
    }
    return all;
}
