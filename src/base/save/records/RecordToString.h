#pragma once
#include "engine/text/Numbers.h"
#include "save/records/RecordCodec.h"

namespace records {
template <class T>
std::string ToString(const T& record);

/// Writes the fields of a struct by name. The compiler generates the calls, in the style of printf:
/// values as they are, and types unknown to printf by address.
class TextOfFields {
public:
    void operator()(std::string_view brace) { m_text += brace.find('}') == brace.npos ? '{' : '}'; }
    void operator()(std::string_view end, std::string_view) {
        if (end.find('}') != end.npos) m_text += '}';
    }
    void operator()(const char*, std::string_view, std::string_view) { Separate(); }  // the base
    void operator()(const char*, std::string_view, std::string_view, std::string_view name) { Begin(name); }
    template <class V>
    void operator()(const char*, std::string_view, std::string_view, std::string_view name, const V& value) {
        Begin(name);
        if constexpr (std::is_pointer_v<V>)
            Put(*value);
        else
            Put(value);
    }
    std::string Text() const { return m_text.substr(1, m_text.size() - 2); }  // without the outer braces

private:
    void Separate() {
        if (!m_text.ends_with('{') && !m_text.ends_with('[')) m_text += ',';
    }
    void Begin(std::string_view name) {
        Separate();
        m_text.append(name) += ':';
    }
    template <class V>
    void Put(const V& value) {
        if constexpr (std::is_same_v<V, std::string>) {
            m_text += value;
        } else if constexpr (std::is_same_v<V, bool>) {
            m_text += value ? "True" : "False";
        } else if constexpr (std::is_enum_v<V>) {
            m_text += ToText(int64_t(value));
        } else if constexpr (std::is_arithmetic_v<V>) {
            m_text += ToText(value);
        } else if constexpr (isOptional<V>) {
            value ? Put(*value) : void(m_text += "null");
        } else if constexpr (isMap<V>) {
            m_text += '{';
            for (const auto& entry : value) {
                Separate();
                Put(entry.key);
                m_text += ':';
                Put(entry.value);
            }
            m_text += '}';
        } else if constexpr (requires { value.begin(); }) {
            m_text += '[';
            for (const auto& item : value) {
                Separate();
                Put(item);
            }
            m_text += ']';
        } else {
            m_text += '{' + ToString(value) + '}';
        }
    }

    std::string m_text;
};

/// A record's contents, for developers: "m_guid:5,m_prefabName:Flower_1,...".
template <class T>
std::string ToString(const T& record) {
    TextOfFields fields;
    __builtin_dump_struct(&record, fields);
    return fields.Text();
}
}  // namespace records
