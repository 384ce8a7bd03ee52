#include "engine/core/Json.h"

#include <bit>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <unordered_map>

#include "engine/core/Errors.h"

namespace {
const Json k_none;
constexpr int k_deepest = 200;

/// Builds our value while the library parses.
class Builder {
public:
    explicit Builder(std::string_view text) : m_text(text) {}

    bool null() { return Put({}); }
    bool boolean(bool value) { return Put(value); }
    bool number_integer(int64_t value) { return Put((long long)value); }
    bool number_unsigned(uint64_t value) {
        return Put(value <= INT64_MAX ? Json((long long)value) : Json(value));
    }
    bool number_float(double value, const std::string&) { return Put(value); }
    bool string(std::string& value) { return Put(std::move(value)); }
    bool binary(std::vector<uint8_t>&) { return false; }
    bool start_object(size_t) { return Open(Json::MakeObject()); }
    bool start_array(size_t) { return Open(Json::MakeArray()); }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }
    bool key(std::string& name) {
        m_names.back() = std::move(name);
        return true;
    }
    bool parse_error(size_t position, const std::string&, const nlohmann::json::exception& error) {
        Fail(position, error.what());
    }
    Json TakeResult() { return std::move(m_result); }

private:
    [[noreturn]] void Fail(size_t position, std::string_view why) {
        position = std::min(position, m_text.size());
        std::string_view before = m_text.substr(0, position ? position - 1 : 0);
        auto line = 1 + std::count(before.begin(), before.end(), '\n');
        size_t lineStart = before.rfind('\n') + 1;
        // The library's message repeats the position before the reason.
        if (size_t reason = why.find(": "); reason != why.npos) why.remove_prefix(reason + 2);
        throw FormatError("line " + std::to_string(line) + ", column " +
                          std::to_string(before.size() - lineStart + 1) + ": " + std::string(why));
    }
    bool Put(Json value) {
        if (m_open.empty())
            m_result = std::move(value);
        else if (m_open.back().IsArray())
            m_open.back().Items().push_back(std::move(value));
        else
            m_open.back().Members().emplace_back(std::move(m_names.back()), std::move(value));
        return true;
    }
    bool Open(Json value) {
        if (m_open.size() == k_deepest) throw FormatError("nested too deeply");
        m_open.push_back(std::move(value));
        m_names.emplace_back();
        return true;
    }
    bool Close() {
        Json value = std::move(m_open.back());
        m_open.pop_back();
        m_names.pop_back();
        if (value.Members().size() > 1) DropRepeated(value.Members());
        return Put(std::move(value));
    }

    std::string_view m_text;
    /// When several members have the same name, the last one wins, in the first one's place.
    static void DropRepeated(std::vector<Json::Member>& members) {
        std::unordered_map<std::string_view, size_t> places;
        std::vector<bool> isRepeated(members.size());
        for (size_t i = 0; i < members.size(); ++i) {
            auto [first, isNew] = places.emplace(members[i].first, i);
            if (isNew) continue;
            members[first->second].second = std::move(members[i].second);
            isRepeated[i] = true;
        }
        if (places.size() == members.size()) return;
        places.clear();
        size_t kept = 0;
        for (size_t i = 0; i < members.size(); ++i)
            if (!isRepeated[i] && kept++ != i) members[kept - 1] = std::move(members[i]);
        members.erase(members.begin() + ptrdiff_t(kept), members.end());
    }

    Json m_result;
    std::vector<Json> m_open;
    std::vector<std::string> m_names;
};

void Write(const Json& value, std::string& text) {
    switch (value.GetKind()) {
        case Json::Kind::None: text += "null"; break;
        case Json::Kind::Bool: text += value.AsBool() ? "true" : "false"; break;
        case Json::Kind::Int: text += std::to_string(value.AsInt()); break;
        case Json::Kind::UInt: text += std::to_string(value.AsUInt()); break;
        case Json::Kind::Float:
            text += std::isfinite(value.AsFloat()) ? nlohmann::json(value.AsFloat()).dump() : "null";
            break;
        case Json::Kind::Text:
            text +=
                nlohmann::json(value.AsText()).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
            break;
        case Json::Kind::Array: {
            text += '[';
            for (const Json& item : value.Items()) {
                if (&item != value.Items().data()) text += ',';
                Write(item, text);
            }
            text += ']';
            break;
        }
        case Json::Kind::Object: {
            text += '{';
            for (const auto& member : value.Members()) {
                if (&member != value.Members().data()) text += ',';
                Write(Json(member.first), text);
                text += ':';
                Write(member.second, text);
            }
            text += '}';
            break;
        }
    }
}
}  // namespace

Json::Json(double value) : m_kind(Kind::Float), m_bits(std::bit_cast<uint64_t>(value)) {}

Json::Json(float value) : Json(double(value)) {
    if (!std::isfinite(value)) return;
    char text[32];
    auto end = std::to_chars(text, text + sizeof text, value).ptr;
    double same = value;
    std::from_chars(text, end, same);
    *this = same;
}

Json Json::MakeArray(std::vector<Json> items) {
    Json json;
    json.m_kind = Kind::Array;
    json.m_items = std::move(items);
    return json;
}

Json Json::MakeObject(std::vector<Member> members) {
    Json json;
    json.m_kind = Kind::Object;
    json.m_members = std::move(members);
    return json;
}

Json Json::Parse(std::string_view text, bool comments) {
    Builder builder(text);
    nlohmann::json::sax_parse(text, &builder, nlohmann::json::input_format_t::json, true, comments);
    return builder.TakeResult();
}

std::string Json::Text() const {
    std::string text;
    Write(*this, text);
    return text;
}

bool Json::AsBool(bool missing) const {
    if (m_kind == Kind::Bool) return m_bits;
    return IsNumber() ? AsFloat() != 0 : missing;
}

long long Json::AsInt(long long missing) const {
    switch (m_kind) {
        case Kind::Bool:
        case Kind::Int: return (long long)m_bits;
        case Kind::UInt: return m_bits > INT64_MAX ? INT64_MAX : (long long)m_bits;
        case Kind::Float: {
            double value = AsFloat();
            if (std::isnan(value)) return 0;
            return value >= 9.2233720368547758e18    ? INT64_MAX
                   : value <= -9.2233720368547758e18 ? INT64_MIN
                                                     : (long long)value;
        }
        default: return missing;
    }
}

uint64_t Json::AsUInt(uint64_t missing) const {
    if (m_kind == Kind::UInt) return m_bits;
    if (!IsNumber()) return missing;
    if (m_kind == Kind::Float && AsFloat() >= 9.2233720368547758e18)
        return AsFloat() >= 1.8446744073709552e19 ? UINT64_MAX : uint64_t(AsFloat());
    return uint64_t(std::max(AsInt(), 0ll));
}

double Json::AsFloat(double missing) const {
    switch (m_kind) {
        case Kind::Bool:
        case Kind::Int: return double((long long)m_bits);
        case Kind::UInt: return double(m_bits);
        case Kind::Float: return std::bit_cast<double>(m_bits);
        default: return missing;
    }
}

const Json& Json::operator[](std::string_view name) const {
    for (const Member& member : m_members)
        if (member.first == name) return member.second;
    return k_none;
}

const Json& Json::operator[](int index) const {
    return index >= 0 && size_t(index) < m_items.size() ? m_items[index] : k_none;
}

bool Json::Has(std::string_view name) const {
    return &(*this)[name] != &k_none;
}

void Json::Set(std::string_view name, Json value) {
    if (IsNone()) m_kind = Kind::Object;
    for (Member& member : m_members)
        if (member.first == name) {
            member.second = std::move(value);
            return;
        }
    m_members.emplace_back(std::string(name), std::move(value));
}

void Json::Add(Json item) {
    if (IsNone()) m_kind = Kind::Array;
    m_items.push_back(std::move(item));
}

bool operator==(const Json& a, const Json& b) {
    return a.m_kind == b.m_kind && a.m_bits == b.m_bits && a.m_text == b.m_text && a.m_items == b.m_items &&
           a.m_members == b.m_members;
}
