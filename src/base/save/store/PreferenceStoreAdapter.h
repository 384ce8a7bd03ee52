#pragma once
#include "engine/core/Map.h"
#include "save/store/IDataStoreAdapter.h"

/// Keeps the values in the game's preferences. Since these can't be listed, lists of the keys lie beside
/// them: a value whose key was never listed on disk is not there at the next start.
class PreferenceStoreAdapter : public IDataStoreAdapter {
public:
    /// With only strings, numbers are kept as texts that say so. The prefix keeps several stores apart.
    explicit PreferenceStoreAdapter(bool onlyUseStrings = false, std::string prefix = {});

    /// How many keys have values that are kept as this one is.
    int GetTypeCount(const Value& value) const;

    void Set(const std::string& key, const Value& value) override;
    std::optional<Value> Get(const std::string& key) const override;
    std::vector<std::string> GetKeys() const override;
    void Remove(const std::string& key) override;
    void DeleteAll() override;  // and all other preferences
    void PersistData() override;
    void PersistDataSoon() override;

private:
    enum class Form { Float, Int, String, Bool };
    Form FormOf(const Value& value) const;
    void ReadKeys();
    void WriteKeys() const;

    const bool _onlyUseStrings;
    const std::string _prefix;
    Map<std::string, Form> m_forms;  // of the values, by key
};
