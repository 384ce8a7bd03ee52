#pragma once
#include <string>

#include "engine/core/Task.h"

/// Opens the player's saves at the login: each account has its own folder, named after its game id.
struct GameFlow {
    struct Statics {
        std::string gameId;
    };
    static Statics& S();

    /// False if the login has to stop. Otherwise the saves are open, or the data load will repair them, or
    /// each file is kept by itself.
    static Task<bool> LoadDB(std::string gameId);
    /// Converts a database's usual path to one in the account's folder.
    static std::string ConvertDBPathNew(const std::string& oldPath, const std::string& dbName);

private:
    static Task<> ConnectDB(bool hadFolder);  // whether the player's folder already existed
    static Task<int> UploadDB2Server(std::string path);
};
