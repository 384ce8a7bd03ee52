#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/Object.h"

/// A place for the values of the key-value store, which passes on every change.
struct IDataStoreAdapter : Object {
    using Value = std::variant<int, int64_t, float, std::string, bool>;

    virtual void Set(const std::string& key, const Value& value) = 0;
    virtual std::optional<Value> Get(const std::string& key) const = 0;
    virtual std::vector<std::string> GetKeys() const = 0;
    virtual void Remove(const std::string& key) = 0;
    virtual void DeleteAll() = 0;
    virtual void PersistData() = 0;
    virtual void PersistDataSoon() { PersistData(); }
};
