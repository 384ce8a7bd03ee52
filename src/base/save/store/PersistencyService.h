#pragma once
#include <tuple>

#include "core/services/AbstractService.h"
#include "engine/core/Json.h"
#include "engine/core/Map.h"
#include "engine/core/Shared.h"
#include "foundation/EventBroadcaster.h"
#include "save/store/IDataStoreAdapter.h"
#include "save/store/IPersistencyService.h"

/// Keeps the values in memory by type, and writes every change to the preferences and to any other
/// places that are added.
class PersistencyService : public AbstractService, public IPersistencyService {
public:
    void Awake() override;
    void Start() override;
    void Destroy() override { SyncDatabases(); }

    void SetFloat(const std::string& key, float value, bool flush) override { Store(key, value, flush); }
    void SetLong(const std::string& key, int64_t value, bool flush) override { Store(key, value, flush); }
    void SetInt(const std::string& key, int value, bool flush) override { Store(key, value, flush); }
    void SetString(const std::string& key, const std::string& value, bool flush) override {
        Store(key, value, flush);
    }
    void SetBool(const std::string& key, bool value, bool flush) override { Store(key, value, flush); }
    void Remove(const std::string& key) override;
    void Rename(const std::string& key, const std::string& newKey) override;
    void DeleteAll() override;
    void DeleteAllBut(const std::vector<std::string>& keys) override;
    std::vector<std::string> GetKeys() const override;
    void PersistData() override;
    void PersistDataSoon() override;
    bool HasKey(std::string_view key) const override;
    float GetFloat(std::string_view key, float missing) const override { return Find(key, missing); }
    int64_t GetLong(std::string_view key, int64_t missing) const override { return Find(key, missing); }
    int GetInt(std::string_view key, int missing) const override { return Find(key, missing); }
    std::string GetString(std::string_view key, const std::string& missing) const override {
        return Find(key, missing);
    }
    bool GetBool(std::string_view key, bool missing) const override { return Find(key, missing); }

    // For any type. If a key has several, returns the first.
    void Set(const std::string& key, const IDataStoreAdapter::Value& value);
    std::optional<IDataStoreAdapter::Value> Get(const std::string& key) const;

    // More places for the values. Each time one is added or removed, all are synchronised: the values in
    // memory win, and those that only one place has are adopted.
    void AddDatabase(Shared<IDataStoreAdapter> database);
    void RemoveDatabase(const Shared<IDataStoreAdapter>& database);
    const std::vector<Shared<IDataStoreAdapter>>& QueryDatabase() const { return m_databases; }

    /// Announces every stored value.
    EventBroadcaster<std::string, Json> Broadcaster;

private:
    template <class V>
    using Values = Map<std::string, V>;

    void SyncDatabases();
    template <class F>
    void ForEach(F take) const;
    template <class V>
    void Store(const std::string& key, const V& value, bool flush);
    template <class V>
    V Find(std::string_view key, const V& missing) const {
        return std::get<Values<V>>(m_values).Get(key, missing);
    }

    std::vector<Shared<IDataStoreAdapter>> m_databases;
    std::tuple<Values<int>, Values<int64_t>, Values<float>, Values<std::string>, Values<bool>> m_values;
};
