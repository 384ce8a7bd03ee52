#pragma once
#include <string>

#include "engine/core/Static.h"

/// Where the databases are.
struct SqliteUtilities {
    struct Statics {
        /// Converts a database's usual path to the one in use, once the player is known; none keeps it.
        std::string (*HookConnectString)(const std::string& path, const std::string& dbName) = nullptr;
    };
    static Statics& S() { return Static<Statics>(); }

    /// The path of a database, by its name without extension.
    static std::string GetDBPath(const std::string& dbName);
    /// Also deletes its side copy. Nobody may have it open.
    static void DeleteDatabaseFile(const std::string& dbName);
};
