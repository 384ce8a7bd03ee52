#pragma once
#include <optional>
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Task.h"

ENUM(StorageProblem, None, BadKey, NoSuchObject, Changed, Other)

/// What came of a request to the object storage.
struct StorageAnswer {
    StorageProblem problem = StorageProblem::None;
    std::string message;  // of a problem
    std::string bytes;    // of an object that was read
    std::string version;  // of the object, as it is there now
    std::string note;     // what its writer said of it
};

/// Files of any size on a server, by bucket and name. Whoever holds a key and its token may use it; both are
/// lent for a short time.
struct ObjectStorage {
    std::string endpoint;  // "http://127.0.0.1:8080/storage/"
    std::string keyId, token;

    static constexpr const char* k_none = "none";  // the version of an object that isn't there

    /// The note is short, of plain letters. With `over`, only that version is replaced; another one is a
    /// problem, `Changed`.
    Task<StorageAnswer> Put(std::string bucket, std::string name, std::string bytes, std::string note = {},
                            std::optional<std::string> over = {}) const;
    Task<StorageAnswer> Get(std::string bucket, std::string name) const;
    /// All but the bytes.
    Task<StorageAnswer> Head(std::string bucket, std::string name) const;
};
