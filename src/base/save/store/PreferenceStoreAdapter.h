#pragma once
#include "engine/core/Map.h"
#include "save/store/IDataStoreAdapter.h"

/// Keeps the values in the game's preferences. As these can't be listed, lists of the keys are stored with
/// them: a value whose key never got into a list on disk is missing at the next start.
class PreferenceStoreAdapter : public IDataStoreAdapter {
public:
    /// With only strings, numbers are stored as text with their type. The prefix separates several stores.
    explicit PreferenceStoreAdapter(bool onlyUseStrings = false, std::string prefix = {});

    /// Returns how many keys have values that are stored in the same form as this one.
    int GetTypeCount(const Value& value) const;

    void Set(const std::string& key, const Value& value) override;
    std::optional<Value> Get(const std::string& key) const override;
    std::vector<std::string> GetKeys() const override;
    void Remove(const std::string& key) override;
    void DeleteAll() override;  // also deletes all other preferences
    void PersistData() override;
    void PersistDataSoon() override;

private:
    enum class Form { Float, Int, String, Bool };
    Form FormOf(const Value& value) const;
    void ReadKeys();
    void WriteKeys() const;

    const bool _onlyUseStrings;
    const std::string _prefix;
    Map<std::string, Form> m_forms;  // the type of each value, by key
};
