#pragma once
#include <string>

#include "engine/core/Task.h"

/// Opens the player's saves at the login: each account has a folder of its own, named after its game id.
struct GameFlow {
    struct Statics {
        std::string gameId;
    };
    static Statics& S();

    /// False when the login has to stop. Otherwise the saves are open, or wait to be repaired by the data
    /// load, or each file is kept by itself.
    static Task<bool> LoadDB(std::string gameId);
    /// The usual path of a database, put into the account's folder.
    static std::string ConvertDBPathNew(const std::string& oldPath, const std::string& dbName);

private:
    static Task<> ConnectDB(bool hadFolder);  // of the player, before now
    static Task<int> UploadDB2Server(std::string path);
};
