#include "save/store/PersistencyService.h"

#include "engine/files/Preferences.h"
#include "engine/text/Numbers.h"

namespace {
// Between the keys of a list.
constexpr std::string_view k_delimiter = "||";
constexpr const char* k_intKeys = "database_int_Keys";
constexpr const char* k_floatKeys = "database_float_Keys";
constexpr const char* k_stringKeys = "database_string_Keys";
constexpr const char* k_boolKeys = "database_bool_Keys";
// Offers that are long over; their keys would pile up for ever.
constexpr std::string_view k_purged = "ProgressionDupe_Case_";
constexpr std::string_view k_longType = "#T#Int64#T#Hallowfen";

void Write(const std::string& key, int value) {
    Preferences::SetInt(key, value);
}
void Write(const std::string& key, bool value) {
    Preferences::SetInt(key, value);
}
void Write(const std::string& key, float value) {
    Preferences::SetFloat(key, value);
}
void Write(const std::string& key, const std::string& value) {
    Preferences::SetText(key, value);
}
void Write(const std::string& key, int64_t value) {
    Preferences::SetText(key, ToText(value) + std::string(k_longType));
}

/// A whole number of 64 bits is kept as a text that says so.
std::optional<int64_t> AsLong(std::string_view text) {
    if (!text.ends_with(k_longType)) return {};
    return TryParse<int64_t>(text.substr(0, text.size() - k_longType.size()));
}

template <class... V>
void WriteList(const char* list, const Map<std::string, V>&... values) {
    std::string text;
    auto add = [&](const auto& map) {
        for (const auto& entry : map) text += (text.empty() ? "" : std::string(k_delimiter)) + entry.key;
    };
    (add(values), ...);
    text.empty() ? Preferences::Delete(list) : Preferences::SetText(list, text);
}
}  // namespace

template <class V>
void PersistencyService::Set(Map<std::string, V>& values, const std::string& key, V value, bool flush) {
    values.Set(key, value);
    Write(key, value);
    if constexpr (std::is_same_v<V, int64_t>)
        Broadcaster.FireListeners(key, Json((long long)value));
    else
        Broadcaster.FireListeners(key, Json(value));
    if (flush) PersistData();
}

template <class V>
void PersistencyService::Load(Map<std::string, V>& values, const char* list, V (*read)(const std::string&)) {
    std::string text = Preferences::GetText(list);
    for (std::string_view rest = text; !rest.empty();) {
        size_t end = std::min(rest.find(k_delimiter), rest.size());
        std::string key(rest.substr(0, end));
        rest.remove_prefix(std::min(end + k_delimiter.size(), rest.size()));
        if (key.starts_with(k_purged))
            Preferences::Delete(key);
        else if (!key.empty() && Preferences::Has(key))
            values.Set(key, read(key));
    }
}

void PersistencyService::Awake() {
    Load<int>(m_ints, k_intKeys, [](const std::string& key) { return Preferences::GetInt(key); });
    Load<float>(m_floats, k_floatKeys, [](const std::string& key) { return Preferences::GetFloat(key); });
    Load<bool>(m_bools, k_boolKeys, [](const std::string& key) { return Preferences::GetInt(key) == 1; });
    Map<std::string, std::string> texts;
    Load<std::string>(texts, k_stringKeys, [](const std::string& key) { return Preferences::GetText(key); });
    for (const auto& [key, text] : texts) {
        if (auto number = AsLong(text))
            m_longs.Set(key, *number);
        else
            m_strings.Set(key, text);
    }
    PersistData();
}

void PersistencyService::WriteLists() const {
    WriteList(k_intKeys, m_ints);
    WriteList(k_floatKeys, m_floats);
    WriteList(k_boolKeys, m_bools);
    WriteList(k_stringKeys, m_strings, m_longs);
}
void PersistencyService::PersistData() {
    WriteLists();
    Preferences::Save();
}
void PersistencyService::PersistDataSoon() {
    WriteLists();
    Preferences::SaveSoon();
}

void PersistencyService::Remove(const std::string& key) {
    m_ints.Remove(key);
    m_longs.Remove(key);
    m_floats.Remove(key);
    m_strings.Remove(key);
    m_bools.Remove(key);
    Preferences::Delete(key);
}

void PersistencyService::DeleteAll() {
    m_ints.Clear();
    m_longs.Clear();
    m_floats.Clear();
    m_strings.Clear();
    m_bools.Clear();
    Preferences::DeleteAll();
}

bool PersistencyService::HasKey(std::string_view key) const {
    return m_ints.Contains(key) || m_longs.Contains(key) || m_floats.Contains(key) ||
           m_strings.Contains(key) || m_bools.Contains(key);
}

std::vector<std::string> PersistencyService::GetKeys() const {
    std::vector<std::string> keys;
    auto add = [&](const auto& map) {
        for (const auto& entry : map) keys.push_back(entry.key);
    };
    add(m_ints);
    add(m_longs);
    add(m_floats);
    add(m_strings);
    add(m_bools);
    return keys;
}
