#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Single steps on files that answer whether they succeeded; the reason of a failure is logged.
struct ZoFileHandler {
    /// Either the old file or the whole new one is there, whatever happens.
    static bool Write(const std::string& path, std::string_view bytes);
    static std::optional<std::string> Read(const std::string& path);
    static bool Delete(const std::string& path);
    static bool Move(const std::string& from, const std::string& to);  // never onto a file
    static bool Copy(const std::string& from, const std::string& to);
    static bool MakeFolder(const std::string& path);
};

/// How the files of saves are named.
struct ZoFileUtilities {
    static std::string GetFilename(std::string_view path);  // without its extension
    static std::string AddExtension(std::string_view path, std::string_view extension);
    static bool HasExtension(std::string_view path, std::string_view extension);  // in any case
    static bool HasSuffix(std::string_view path, std::string_view suffix);        // before the extension
};
