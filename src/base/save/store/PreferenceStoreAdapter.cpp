#include "save/store/PreferenceStoreAdapter.h"

#include <algorithm>

#include "engine/files/Preferences.h"
#include "engine/text/Numbers.h"

namespace {
using Value = IDataStoreAdapter::Value;

// By type; the keys in them are separated by a delimiter.
constexpr const char* k_lists[] = {"database_float_Keys", "database_int_Keys", "database_string_Keys",
                                   "database_bool_Keys"};
constexpr std::string_view k_delimiter = "||";
// Offers that ended long ago; their keys would pile up forever.
constexpr std::string_view k_purged = "ProgressionDupe_Case_";

// The endings of the texts of values that aren't strings.
constexpr std::string_view k_int = "#T#Int32#T#Hallowfen", k_long = "#T#Int64#T#Hallowfen",
                           k_float = "#T#Single#T#Hallowfen", k_bool = "#T#Boolean#T#Hallowfen";

std::string TextOf(const Value& value) {
    if (auto* number = std::get_if<int>(&value)) return ToText(*number).append(k_int);
    if (auto* number = std::get_if<int64_t>(&value)) return ToText(*number).append(k_long);
    if (auto* number = std::get_if<float>(&value)) return ToText(*number).append(k_float);
    if (auto* isSo = std::get_if<bool>(&value)) return ToText(*isSo).append(k_bool);
    return std::get<std::string>(value);
}

template <class V>
std::optional<V> ValueIn(std::string_view text, std::string_view type) {
    return text.ends_with(type) ? TryParse<V>(text.substr(0, text.size() - type.size())) : std::nullopt;
}
Value FromText(const std::string& text) {
    if (auto number = ValueIn<int>(text, k_int)) return *number;
    if (auto number = ValueIn<int64_t>(text, k_long)) return *number;
    if (auto number = ValueIn<float>(text, k_float)) return *number;
    if (auto isSo = ValueIn<bool>(text, k_bool)) return *isSo;
    return text;
}
}  // namespace

PreferenceStoreAdapter::PreferenceStoreAdapter(bool onlyUseStrings, std::string prefix)
    : _onlyUseStrings(onlyUseStrings), _prefix(std::move(prefix)) {
    ReadKeys();
}

void PreferenceStoreAdapter::ReadKeys() {
    for (Form form : {Form::Float, Form::Int, Form::String, Form::Bool}) {
        const std::string list = Preferences::GetText(_prefix + k_lists[int(form)]);
        for (std::string_view rest = list; !rest.empty();) {
            size_t end = std::min(rest.find(k_delimiter), rest.size());
            std::string key(rest.substr(0, end));
            rest.remove_prefix(std::min(end + k_delimiter.size(), rest.size()));
            if (key.starts_with(k_purged))
                Preferences::Delete(_prefix + key);
            else if (!key.empty() && Preferences::Has(_prefix + key) && !m_forms.Contains(key))
                m_forms.Add(key, form);
        }
    }
}

void PreferenceStoreAdapter::WriteKeys() const {
    std::string lists[std::size(k_lists)];
    for (const auto& [key, form] : m_forms) {
        std::string& list = lists[int(form)];
        list.append(list.empty() ? "" : k_delimiter).append(key);
    }
    for (size_t i = 0; i < std::size(lists); ++i)
        lists[i].empty() ? Preferences::Delete(_prefix + k_lists[i])
                         : Preferences::SetText(_prefix + k_lists[i], lists[i]);
}

PreferenceStoreAdapter::Form PreferenceStoreAdapter::FormOf(const Value& value) const {
    constexpr Form k_forms[] = {Form::Int, Form::String, Form::Float, Form::String, Form::Bool};
    return _onlyUseStrings ? Form::String : k_forms[value.index()];
}
int PreferenceStoreAdapter::GetTypeCount(const Value& value) const {
    int count = 0;
    for (const auto& entry : m_forms) count += entry.value == FormOf(value);
    return count;
}

void PreferenceStoreAdapter::Set(const std::string& key, const Value& value) {
    const Form form = FormOf(value);
    const std::string place = _prefix + key;
    switch (form) {
        case Form::Float: Preferences::SetFloat(place, std::get<float>(value)); break;
        case Form::Int: Preferences::SetInt(place, std::get<int>(value)); break;
        case Form::Bool: Preferences::SetInt(place, std::get<bool>(value)); break;
        case Form::String: Preferences::SetText(place, TextOf(value)); break;
    }
    m_forms.Set(key, form);
}

std::optional<Value> PreferenceStoreAdapter::Get(const std::string& key) const {
    const Form* form = m_forms.Find(key);
    if (!form) return {};
    const std::string place = _prefix + key;
    switch (*form) {
        case Form::Float: return Preferences::GetFloat(place);
        case Form::Int: return Preferences::GetInt(place);
        case Form::Bool: return Preferences::GetInt(place) == 1;
        case Form::String: return FromText(Preferences::GetText(place));
    }
    return {};
}

std::vector<std::string> PreferenceStoreAdapter::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& entry : m_forms) keys.push_back(entry.key);
    return keys;
}

void PreferenceStoreAdapter::Remove(const std::string& key) {
    m_forms.Remove(key);
    Preferences::Delete(_prefix + key);
}
void PreferenceStoreAdapter::DeleteAll() {
    m_forms.Clear();
    Preferences::DeleteAll();
}

void PreferenceStoreAdapter::PersistData() {
    WriteKeys();
    Preferences::Save();
}
void PreferenceStoreAdapter::PersistDataSoon() {
    WriteKeys();
    Preferences::SaveSoon();
}
