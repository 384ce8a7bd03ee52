#include "save/store/PersistencyService.h"

#include <algorithm>

#include "foundation/logging/LoggerManager.h"
#include "save/store/PreferenceStoreAdapter.h"

using Value = IDataStoreAdapter::Value;

template <class V>
void PersistencyService::Store(const std::string& key, const V& value, bool flush) {
    std::get<Values<V>>(m_values).Set(key, value);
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
    std::apply([&](const auto&... values) { (each(values), ...); }, m_values);
}

void PersistencyService::Set(const std::string& key, const Value& value) {
    std::visit([&](const auto& each) { Store(key, each, false); }, value);
}
std::optional<Value> PersistencyService::Get(const std::string& key) const {
    std::optional<Value> found;
    auto look = [&](const auto& values) {
        if (const auto* value = found ? nullptr : values.Find(key)) found = *value;
    };
    std::apply([&](const auto&... values) { (look(values), ...); }, m_values);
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
    std::apply([&](auto&... values) { (values.Remove(key), ...); }, m_values);
    for (const auto& database : m_databases) database->Remove(key);
}

void PersistencyService::Rename(const std::string& key, const std::string& newKey) {
    std::optional<Value> value = Get(key);
    Remove(key);
    if (value) Set(newKey, *value);
}

void PersistencyService::DeleteAll() {
    std::apply([](auto&... values) { (values.Clear(), ...); }, m_values);
    for (const auto& database : m_databases) database->DeleteAll();
}

void PersistencyService::DeleteAllBut(const std::vector<std::string>& keys) {
    std::vector<std::optional<Value>> kept;
    for (const std::string& key : keys) kept.push_back(Get(key));
    DeleteAll();
    for (size_t i = 0; i < keys.size(); ++i)
        if (kept[i]) Set(keys[i], *kept[i]);
}

bool PersistencyService::HasKey(std::string_view key) const {
    return std::apply([&](const auto&... values) { return (values.Contains(key) || ...); }, m_values);
}

std::vector<std::string> PersistencyService::GetKeys() const {
    std::vector<std::string> keys;
    ForEach([&](const std::string& key, const auto&) { keys.push_back(key); });
    return keys;
}
