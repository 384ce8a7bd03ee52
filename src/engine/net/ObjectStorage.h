#pragma once
#include <optional>
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Task.h"

ENUM(StorageProblem, None, BadKey, NoSuchObject, Other)

/// What came of a request to the object storage.
struct StorageAnswer {
    StorageProblem problem = StorageProblem::None;
    std::string message;  // of a problem
    std::string bytes;    // of an object that was read
};

/// Files of any size on a server, by bucket and name. Whoever holds a key and its token may use it; both are
/// lent for a short time.
struct ObjectStorage {
    std::string endpoint;  // "http://127.0.0.1:8080"
    std::string keyId, token;

    Task<StorageAnswer> Put(std::string bucket, std::string name, std::string bytes) const;
    Task<StorageAnswer> Get(std::string bucket, std::string name) const;
};
