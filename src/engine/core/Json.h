#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// A JSON value with ordered members. Reading a missing value or another kind gives none or a default.
class Json {
public:
    enum class Kind : uint8_t { None, Bool, Int, UInt, Float, Text, Array, Object };
    using Member = std::pair<std::string, Json>;

    Json() = default;
    Json(bool value) : m_kind(Kind::Bool), m_bits(value) {}
    Json(int value) : Json((long long)value) {}
    Json(long value) : Json((long long)value) {}
    Json(long long value) : m_kind(Kind::Int), m_bits(uint64_t(value)) {}
    Json(unsigned value) : Json((long long)value) {}
    Json(unsigned long value) : m_kind(Kind::UInt), m_bits(value) {}
    Json(unsigned long long value) : Json((unsigned long)value) {}
    Json(double value);
    Json(float value);  // with the fewest digits that read back as the same value: 0.1f is 0.1
    Json(std::string text) : m_kind(Kind::Text), m_text(std::move(text)) {}
    Json(std::string_view text) : Json(std::string(text)) {}
    Json(const char* text) : Json(std::string(text)) {}
    static Json MakeArray(std::vector<Json> items = {});
    static Json MakeObject(std::vector<Member> members = {});

    /// Throws `FormatError` with line and column. Comments are allowed on request, for files written by hand.
    static Json Parse(std::string_view text, bool comments = false);
    /// Compact, members in their order, none as null.
    std::string Text() const;

    Kind GetKind() const { return m_kind; }
    bool IsNone() const { return m_kind == Kind::None; }
    bool IsNumber() const { return m_kind == Kind::Int || m_kind == Kind::UInt || m_kind == Kind::Float; }
    bool IsText() const { return m_kind == Kind::Text; }
    bool IsArray() const { return m_kind == Kind::Array; }
    bool IsObject() const { return m_kind == Kind::Object; }

    bool AsBool(bool missing = false) const;
    long long AsInt(long long missing = 0) const;  // clamped to its range
    uint64_t AsUInt(uint64_t missing = 0) const;
    double AsFloat(double missing = 0) const;
    const std::string& AsText() const& { return m_text; }

    const std::vector<Json>& Items() const& { return m_items; }
    std::vector<Json>& Items() & { return m_items; }
    const std::vector<Member>& Members() const& { return m_members; }
    std::vector<Member>& Members() & { return m_members; }
    // For temporaries: returned by value, so that a loop may walk them.
    std::string AsText() && { return std::move(m_text); }
    std::vector<Json> Items() && { return std::move(m_items); }
    std::vector<Member> Members() && { return std::move(m_members); }
    int Count() const { return int(m_kind == Kind::Object ? m_members.size() : m_items.size()); }
    /// None for a missing member or item.
    const Json& operator[](std::string_view name) const;
    const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    const Json& operator[](int index) const;
    bool Has(std::string_view name) const;
    /// Adds or overwrites a member; a null value becomes an object first.
    void Set(std::string_view name, Json value);
    void Add(Json item);

    friend bool operator==(const Json&, const Json&);

private:
    Kind m_kind = Kind::None;
    uint64_t m_bits = 0;  // the value of a bool or a number
    std::string m_text;
    std::vector<Json> m_items;
    std::vector<Member> m_members;
};
