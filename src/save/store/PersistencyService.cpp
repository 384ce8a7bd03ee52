#include "save/store/PersistencyService.h"

#include <algorithm>

#include "engine/files/Preferences.h"
#include "engine/text/Numbers.h"
#include "foundation/logging/LoggerManager.h"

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
    for (const auto& database : m_databases) database->Set(key, value);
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
    SyncDatabases();
}
void PersistencyService::Start() {
    LoggerManager::GetLogger<PersistencyService>().Info("Databases set up and ready!");
}

// ---- More places ----

void PersistencyService::AddDatabase(Shared<IDataStoreAdapter> database) {
    if (std::ranges::count(m_databases, database)) return;
    m_databases.push_back(std::move(database));
    SyncDatabases();
}
void PersistencyService::RemoveDatabase(const Shared<IDataStoreAdapter>& database) {
    if (std::erase(m_databases, database)) SyncDatabases();
}

template <class F>
void PersistencyService::ForEach(F take) const {
    auto each = [&](const auto& values) {
        for (const auto& entry : values) take(entry.key, entry.value);
    };
    each(m_ints);
    each(m_longs);
    each(m_floats);
    each(m_strings);
    each(m_bools);
}

void PersistencyService::Keep(const std::string& key, const IDataStoreAdapter::Value& value) {
    if (auto* number = std::get_if<int>(&value)) SetInt(key, *number, false);
    if (auto* number = std::get_if<int64_t>(&value)) SetLong(key, *number, false);
    if (auto* number = std::get_if<float>(&value)) SetFloat(key, *number, false);
    if (auto* text = std::get_if<std::string>(&value)) SetString(key, *text, false);
    if (auto* isSo = std::get_if<bool>(&value)) SetBool(key, *isSo, false);
}

void PersistencyService::SyncDatabases() {
    void (*mark)(std::string_view) = &AnalyticsUtils::Debug2ServerTimeStamp;
    mark("Syncing databases ToForeign!");
    for (const auto& database : m_databases)
        ForEach([&](const std::string& key, const auto& value) { database->Set(key, value); });
    mark("before save !");
    PersistData();
    mark("save complete !");
    mark("Syncing databases ToLocal !");
    for (const auto& database : m_databases)
        for (const std::string& key : database->GetKeys()) {
            std::optional<IDataStoreAdapter::Value> value = HasKey(key) ? std::nullopt : database->Get(key);
            if (value) Keep(key, *value);
        }
    mark("Syncing databases Complete");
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
    for (const auto& database : m_databases) database->PersistData();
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
    for (const auto& database : m_databases) database->Remove(key);
}

void PersistencyService::DeleteAll() {
    m_ints.Clear();
    m_longs.Clear();
    m_floats.Clear();
    m_strings.Clear();
    m_bools.Clear();
    Preferences::DeleteAll();
    for (const auto& database : m_databases) database->DeleteAll();
}

bool PersistencyService::HasKey(std::string_view key) const {
    return m_ints.Contains(key) || m_longs.Contains(key) || m_floats.Contains(key) ||
           m_strings.Contains(key) || m_bools.Contains(key);
}

std::vector<std::string> PersistencyService::GetKeys() const {
    std::vector<std::string> keys;
    ForEach([&](const std::string& key, const auto&) { keys.push_back(key); });
    return keys;
}
