#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "save/engine/ZoSyncAction.h"

/// A whole save as one packed block of bytes, in which it travels: to the local backup, to the server and to
/// other devices. Each file lies in it in its older binary form.
struct SaveDataConvert {
    struct Blob {
        std::string bytes;  // empty when there is nothing to save
        /// Files that could not be read or converted. Such a blob must not replace a fuller copy.
        std::vector<std::string> leftOut;
        bool IsWhole() const { return !bytes.empty() && leftOut.empty(); }
        /// Whether it lacks a file that the other blob has.
        bool IsPoorerThan(std::string_view other) const;
    };
    static Blob ConvertZoSyncObject2Bytes(const Map<std::string, ZoSyncObject>& files,
                                          const Map<std::string, std::string>& binaryFiles,
                                          std::vector<std::string> unreadable = {});
    /// From the rows of a database.
    static Blob ConvertZoKeyValuePairs2Bytes(const std::vector<ZoKeyValuePair>& rows);
    /// The files of a packed save. Throws `InvalidSaveDataFormat` for one of a newer version, `FormatError`
    /// for anything else that is no whole save.
    static std::vector<ZoKeyValuePair> Unpack(std::string_view data);
    static bool IsDatabase(std::string_view data) {  // as older games sent it
        return data.starts_with(std::string_view("SQLite format 3\0", 16));
    }
    /// None for what is no whole save that this version can read. A save of a newer version is told to the
    /// player.
    static std::optional<std::vector<ZoKeyValuePair>> ConvertDBFromBytes(std::string_view data);
};
