#pragma once
#include <string>
#include <string_view>

/// Small values by key. A new value can be read at once, and is on disk after `Save` or a clean exit. Reading
/// it as another type gives the default.
struct Preferences {
    static int GetInt(std::string_view key, int missing = 0);
    static float GetFloat(std::string_view key, float missing = 0);
    static std::string GetText(std::string_view key, std::string missing = {});
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string value);
    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();
    /// Reads them again, for callers that had to wait for another process that was using them. Throws if they
    /// exist but can't be read: the next save would replace them.
    static void Reload();
    /// If they can't be written, logs the reason and returns false; they still need saving then.
    static bool Save();
    /// Leaves writing to a worker, as a frame can't wait for the disk.
    static void SaveSoon();
};
