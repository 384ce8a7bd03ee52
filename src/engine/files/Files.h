#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Task.h"

/// A file couldn't be read or written. The text contains the file's name and the system's reason.
struct FileError : Error {
    FileError(std::string_view what, const std::string& path, int reason);
    /// The disk is full, or the user's quota is used up.
    bool IsDiskFull() const;
    int reason;
};

/// Whole files and folders. Failures throw `FileError`, except where a missing file is a valid answer. Bytes
/// are stored in `std::string`. Everything can be called on any thread.
struct Files {
    /// A longer file must be damaged, and isn't read.
    static constexpr int64_t k_longest = 256 << 20;
    static std::string Read(const std::string& path);
    /// None if the file can't be read.
    static std::optional<std::string> TryRead(const std::string& path);
    static void Write(const std::string& path, std::string_view bytes);
    /// Leaves either the old file or the complete new one, whatever happens: temporary file, fsync, rename. A
    /// mode of 0 means the default.
    static void Replace(const std::string& path, std::string_view bytes, int mode = 0);
    static Task<std::string> ReadAsync(std::string path);
    static Task<> ReplaceAsync(std::string path, std::string bytes);

    static bool Exists(const std::string& path);
    static bool IsFolder(const std::string& path);
    static int64_t Size(const std::string& path);  // -1 for a missing file
    /// Whether the folder's disk has room for that many bytes, as far as this can be known.
    static bool HasRoom(const std::string& folder, uint64_t bytes);
    /// UTC, 100 ns since the year 1; 0 for a missing file.
    static int64_t ChangeTicks(const std::string& path);
    /// Names, sorted; none for a missing folder.
    static std::vector<std::string> List(const std::string& folder);
    static void MakeFolder(const std::string& path);  // including its parents
    static void Copy(const std::string& from, const std::string& to);
    /// Fails if the target exists.
    static void Move(const std::string& from, const std::string& to);
    static void Delete(const std::string& path);  // deletes a file or a whole folder; it may be missing
    /// Makes changes to a folder's list of files permanent.
    static void SyncFolder(const std::string& path);

    static std::string Join(std::string_view folder, std::string_view name);
    static std::string FolderOf(std::string_view path);
    static std::string NameOf(std::string_view path);
};
