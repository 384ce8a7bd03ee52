#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "save/engine/ZoSyncAction.h"

/// A whole save as one packed block of bytes: for the local backup, the server and other devices. Each file
/// in it has its older binary form.
struct SaveDataConvert {
    struct Blob {
        std::string bytes;  // empty if there is nothing to save
        /// Files that could not be read or converted. Such a blob must not replace a more complete copy.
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
    /// The files of a packed save. Throws `InvalidSaveDataFormat` if its version is newer, and other errors
    /// for anything else that isn't a complete save.
    static std::vector<ZoKeyValuePair> Unpack(std::string_view data);
    static bool IsDatabase(std::string_view data) {  // the form that older games sent
        return data.starts_with(std::string_view("SQLite format 3\0", 16));
    }
    /// None if it isn't a complete save that this version can read. If the save's version is
    /// newer, the player is told.
    static std::optional<std::vector<ZoKeyValuePair>> ConvertDBFromBytes(std::string_view data);
};
