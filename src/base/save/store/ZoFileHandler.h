#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Single steps on files that return whether they succeeded; the reason for a failure is logged.
struct ZoFileHandler {
    /// Whatever happens, either the old file or the complete new one exists afterwards.
    static bool Write(const std::string& path, std::string_view bytes);
    static std::optional<std::string> Read(const std::string& path);
    static bool Delete(const std::string& path);
    static bool Move(const std::string& from, const std::string& to);  // never overwrites a file
    static bool Copy(const std::string& from, const std::string& to);
    static bool MakeFolder(const std::string& path);
};

/// Helpers for the names of save files.
struct ZoFileUtilities {
    static std::string GetFilename(std::string_view path);  // without its extension
    static std::string AddExtension(std::string_view path, std::string_view extension);
    static bool HasExtension(std::string_view path, std::string_view extension);  // ignores case
    static bool HasSuffix(std::string_view path, std::string_view suffix);        // before the extension
};
