#pragma once
#include <string>
#include <string_view>

/// Small values by key. A value set can be read at once, and is on disk after `Save` or a clean quit. Read as
/// another kind than it was set, it gives the default.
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
    /// Reads them again, for whoever had to wait for another process that had them. Throws when they are
    /// there and can't be read: the next save would replace them.
    static void Reload();
    /// False, with the reason logged, when they could not be written; they are then still to be saved.
    static bool Save();
    /// A worker writes them: a frame can't wait for the disk.
    static void SaveSoon();
};
