#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Task.h"

/// A file could not be read or written. The text names the file and the system's reason.
struct FileError : Error {
    FileError(std::string_view what, const std::string& path, int reason);
    /// The disk is full; the text then holds "No space left on device".
    bool IsDiskFull() const;
    int reason;
};

/// Whole files and folders. Failures throw `FileError`, except where a missing file is an answer. Bytes are
/// kept in `std::string`. All of it may be called on any thread.
struct Files {
    /// A longer file is damaged: nobody waits until it is read.
    static constexpr int64_t k_longest = 256 << 20;
    static std::string Read(const std::string& path);
    /// None when the file can't be read.
    static std::optional<std::string> TryRead(const std::string& path);
    static void Write(const std::string& path, std::string_view bytes);
    /// Either the old file or the whole new one is there, whatever happens: temporary file, fsync, rename. A
    /// mode of 0 is the usual one.
    static void Replace(const std::string& path, std::string_view bytes, int mode = 0);
    static Task<std::string> ReadAsync(std::string path);
    static Task<> ReplaceAsync(std::string path, std::string bytes);

    static bool Exists(const std::string& path);
    static bool IsFolder(const std::string& path);
    static int64_t Size(const std::string& path);  // -1 for a missing file
    /// Whether the folder's disk could take more than so many bytes, as far as that can be known.
    static bool HasRoom(const std::string& folder, uint64_t bytes);
    /// UTC, 100 ns since the year 1; 0 for a missing file.
    static int64_t ChangeTicks(const std::string& path);
    /// Names, sorted; none for a missing folder.
    static std::vector<std::string> List(const std::string& folder);
    static void MakeFolder(const std::string& path);  // with those above it
    static void Copy(const std::string& from, const std::string& to);
    /// Fails when the target exists.
    static void Move(const std::string& from, const std::string& to);
    static void Delete(const std::string& path);  // a file or a whole folder; a missing one is no error
    /// Makes what was written to a folder's list of files last.
    static void SyncFolder(const std::string& path);

    static std::string Join(std::string_view folder, std::string_view name);
    static std::string FolderOf(std::string_view path);
    static std::string NameOf(std::string_view path);
};
