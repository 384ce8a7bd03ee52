#pragma once
#include <string>

#include "engine/core/Static.h"

/// Where the databases lie.
struct SqliteUtilities {
    struct Statics {
        /// Turns a database's usual path into the one in use, once the player is known; none keeps the usual.
        std::string (*HookConnectString)(const std::string& path, const std::string& dbName) = nullptr;
    };
    static Statics& S() { return Static<Statics>(); }

    /// The file of a database, by its name without ending.
    static std::string GetDBPath(const std::string& dbName);
    /// With its side copy. Nobody may have it open.
    static void DeleteDatabaseFile(const std::string& dbName);
};
