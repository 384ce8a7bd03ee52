#pragma once
#include <optional>
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Task.h"

ENUM(StorageProblem, None, BadKey, NoSuchObject, Changed, Other)

/// The result of a request to the object storage.
struct StorageAnswer {
    StorageProblem problem = StorageProblem::None;
    std::string message;  // the problem's message
    std::string bytes;    // the contents of an object that was read
    std::string version;  // the object's current version
    std::string note;     // a note from whoever wrote it
};

/// Files of any size on a server, by bucket and name. Anybody with a key and its token can use it; both are
/// only valid for a short time.
struct ObjectStorage {
    std::string endpoint;  // "http://127.0.0.1:8080/storage/"
    std::string keyId, token;

    static constexpr const char* k_none = "none";  // the version of an object that doesn't exist

    /// The note must be short, with plain letters. With `over`, only that version is replaced; any other
    /// is a problem, `Changed`.
    Task<StorageAnswer> Put(std::string bucket, std::string name, std::string bytes, std::string note = {},
                            std::optional<std::string> over = {}) const;
    Task<StorageAnswer> Get(std::string bucket, std::string name) const;
    /// Everything except the contents.
    Task<StorageAnswer> Head(std::string bucket, std::string name) const;
};
