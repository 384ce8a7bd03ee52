#pragma once
#include <string>
#include <string_view>

#include "engine/core/Ptr.h"

class LocalServer;

/// Where the game's server is: the one that the player named, otherwise the one that the package names,
/// otherwise one inside this process, started on first use. That one keeps its files below the player's data.
struct GameServer {
    static const std::string& Address();
    /// The whole address of "/time", on the way to the server that the game currently uses; an address that
    /// names its own host stays as it is.
    static std::string AddressOf(std::string_view pathOrAddress);
    /// Why the server inside can't start, so that nobody can sign in; empty if nothing is wrong.
    static const std::string& Problem();
    /// Tries to start it again; its address changes if that works.
    static void TryAgain();
    /// Whether a call can succeed. The server inside is always reachable, unless a developer cuts it off.
    static bool IsReachable();
    static constexpr const char* k_nowhere = "http://127.0.0.1:1";  // nothing answers there
    /// For tests and scripts; none if the game uses another server.
    static Ptr<LocalServer> Inside();
};
