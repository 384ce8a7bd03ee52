#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Small values that outlive the process, by text key: flags, counters, identifiers, short texts. Use a key
/// for one type only. With `flush` they are on disk when the call returns. They belong to the device: keys
/// that concern one of its players must be registered with `PlayersNotes`.
struct IPersistencyService {
    virtual ~IPersistencyService() = default;
    virtual void SetFloat(const std::string& key, float value, bool flush = false) = 0;
    virtual void SetLong(const std::string& key, int64_t value, bool flush = false) = 0;
    virtual void SetInt(const std::string& key, int value, bool flush = false) = 0;
    virtual void SetString(const std::string& key, const std::string& value, bool flush = false) = 0;
    virtual void SetBool(const std::string& key, bool value, bool flush = false) = 0;
    virtual void Remove(const std::string& key) = 0;
    virtual void Rename(const std::string& key, const std::string& newKey) = 0;
    virtual void DeleteAll() = 0;
    virtual void DeleteAllBut(const std::vector<std::string>& keys) = 0;
    virtual std::vector<std::string> GetKeys() const = 0;
    virtual void PersistData() = 0;
    virtual void PersistDataSoon() = 0;  // the game continues while they are written
    virtual bool HasKey(std::string_view key) const = 0;
    virtual float GetFloat(std::string_view key, float missing = 0) const = 0;
    virtual int64_t GetLong(std::string_view key, int64_t missing = 0) const = 0;
    virtual int GetInt(std::string_view key, int missing = 0) const = 0;
    virtual std::string GetString(std::string_view key, const std::string& missing = {}) const = 0;
    virtual bool GetBool(std::string_view key, bool missing = false) const = 0;
};
