#pragma once
#include "core/services/AbstractService.h"
#include "engine/core/Json.h"
#include "engine/core/Map.h"
#include "engine/core/Shared.h"
#include "foundation/EventBroadcaster.h"
#include "save/store/IDataStoreAdapter.h"
#include "save/store/IPersistencyService.h"

/// Keeps the values in memory by type, and writes them through to the preferences and to whatever other
/// places it is given.
class PersistencyService : public AbstractService, public IPersistencyService {
public:
    void Awake() override;
    void Start() override;
    void Destroy() override { SyncDatabases(); }

    void SetFloat(const std::string& key, float value, bool flush) override {
        Set(m_floats, key, value, flush);
    }
    void SetLong(const std::string& key, int64_t value, bool flush) override {
        Set(m_longs, key, value, flush);
    }
    void SetInt(const std::string& key, int value, bool flush) override { Set(m_ints, key, value, flush); }
    void SetString(const std::string& key, const std::string& value, bool flush) override {
        Set(m_strings, key, value, flush);
    }
    void SetBool(const std::string& key, bool value, bool flush) override { Set(m_bools, key, value, flush); }
    void Remove(const std::string& key) override;
    void DeleteAll() override;
    std::vector<std::string> GetKeys() const override;
    void PersistData() override;
    void PersistDataSoon() override;
    bool HasKey(std::string_view key) const override;
    float GetFloat(std::string_view key, float missing) const override { return m_floats.Get(key, missing); }
    int64_t GetLong(std::string_view key, int64_t missing) const override {
        return m_longs.Get(key, missing);
    }
    int GetInt(std::string_view key, int missing) const override { return m_ints.Get(key, missing); }
    std::string GetString(std::string_view key, const std::string& missing) const override {
        return m_strings.Get(key, missing);
    }
    bool GetBool(std::string_view key, bool missing) const override { return m_bools.Get(key, missing); }

    // Of any type. A key that has several gives the first of them.
    void Set(const std::string& key, const IDataStoreAdapter::Value& value);
    std::optional<IDataStoreAdapter::Value> Get(const std::string& key) const;

    // More places for the values. Each has what the others have from the moment when it comes, or another
    // goes: what is here counts, and what only one of them has is taken over.
    void AddDatabase(Shared<IDataStoreAdapter> database);
    void RemoveDatabase(const Shared<IDataStoreAdapter>& database);
    const std::vector<Shared<IDataStoreAdapter>>& QueryDatabase() const { return m_databases; }

    /// Tells of every stored value.
    EventBroadcaster<std::string, Json> Broadcaster;

private:
    void SyncDatabases();
    template <class F>
    void ForEach(F take) const;
    template <class V>
    void Set(Map<std::string, V>& values, const std::string& key, V value, bool flush);

    std::vector<Shared<IDataStoreAdapter>> m_databases;
    Map<std::string, int> m_ints;
    Map<std::string, int64_t> m_longs;
    Map<std::string, float> m_floats;
    Map<std::string, std::string> m_strings;
    Map<std::string, bool> m_bools;
};
