#pragma once
#include <string>
#include <string_view>

class LocalServer;

/// Where the game's server is: the one that the player named, else the one that the package names, else one
/// inside this process, started when it is first asked for. What that one keeps lies below the player's data.
struct GameServer {
    static const std::string& Address();
    /// The whole address of "/time", on the way to the server that the game takes now; one that names its own
    /// host stays as it is.
    static std::string AddressOf(std::string_view pathOrAddress);
    /// What keeps the server inside from starting; empty for nothing. Nobody can sign in then.
    static const std::string& Problem();
    /// Starts it after all, if it can; its address is another then.
    static void TryAgain();
    /// Whether a call has a chance. The one inside this process always has, unless a developer cuts it off.
    static bool IsReachable();
    static constexpr const char* k_nowhere = "http://127.0.0.1:1";  // nothing answers there
    /// For tests and scripts; none when the server is another.
    static LocalServer* Inside();
};
