#include "save/store/PersistencyService.h"

#include <algorithm>

#include "foundation/logging/LoggerManager.h"
#include "save/store/PreferenceStoreAdapter.h"

using Value = IDataStoreAdapter::Value;

template <class V>
void PersistencyService::Set(Map<std::string, V>& values, const std::string& key, V value, bool flush) {
    values.Set(key, value);
    for (const auto& database : m_databases) database->Set(key, value);
    if constexpr (std::is_same_v<V, int64_t>)
        Broadcaster.FireListeners(key, Json((long long)value));
    else
        Broadcaster.FireListeners(key, Json(value));
    if (flush) PersistData();
}

void PersistencyService::Awake() {
    AddDatabase(Make<PreferenceStoreAdapter>());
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

void PersistencyService::Set(const std::string& key, const Value& value) {
    if (auto* number = std::get_if<int>(&value)) SetInt(key, *number, false);
    if (auto* number = std::get_if<int64_t>(&value)) SetLong(key, *number, false);
    if (auto* number = std::get_if<float>(&value)) SetFloat(key, *number, false);
    if (auto* text = std::get_if<std::string>(&value)) SetString(key, *text, false);
    if (auto* isSo = std::get_if<bool>(&value)) SetBool(key, *isSo, false);
}
std::optional<Value> PersistencyService::Get(const std::string& key) const {
    std::optional<Value> found;
    ForEach([&](const std::string& each, const auto& value) {
        if (!found && each == key) found = value;
    });
    return found;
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
            std::optional<Value> value = HasKey(key) ? std::nullopt : database->Get(key);
            if (value) Set(key, *value);
        }
    mark("Syncing databases Complete");
}

void PersistencyService::PersistData() {
    for (const auto& database : m_databases) database->PersistData();
}
void PersistencyService::PersistDataSoon() {
    for (const auto& database : m_databases) database->PersistDataSoon();
}

void PersistencyService::Remove(const std::string& key) {
    m_ints.Remove(key);
    m_longs.Remove(key);
    m_floats.Remove(key);
    m_strings.Remove(key);
    m_bools.Remove(key);
    for (const auto& database : m_databases) database->Remove(key);
}

void PersistencyService::DeleteAll() {
    m_ints.Clear();
    m_longs.Clear();
    m_floats.Clear();
    m_strings.Clear();
    m_bools.Clear();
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
