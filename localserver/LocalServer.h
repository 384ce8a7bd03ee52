#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// The game's server for one machine: HTTP on 127.0.0.1, and one SQLite file for all its data. Its methods
/// are safe on any thread.
class LocalServer {
public:
    struct Options {
        std::string data;                   // the folder of "server.db"; created if missing
        std::string package;                // where the game's packed tables are, which contain the prices
        std::vector<std::string> overlays;  // packages with additional rows
        int port = 0;                       // 0 for any free port
        int64_t (*now)() = nullptr;         // Unix seconds, on any thread; null for the machine's clock
    };

    /// Starts serving. Throws `std::runtime_error` if the port or the folder isn't available.
    explicit LocalServer(const Options& options);
    /// Answers the requests that have arrived, then stops. The next server on this folder keeps its state.
    ~LocalServer();
    int Port() const;
    std::string Address() const;  // "http://127.0.0.1:8080"
    /// If its state was damaged at the start: the Unix second of the copy that replaced it, or 0 if the
    /// unreadable parts were reset.
    std::optional<int64_t> Restored() const;

    // Tools for tests and play scripts. Players are named by their id on the sign-in platform.

    /// What happens to requests whose path begins with `route`, until `EndFaults`. If several
    /// match, the latest counts.
    struct Fault {
        std::string route;
        double delay = 0;   // seconds before the answer
        bool drop = false;  // the connection ends before anything is done
        bool lose = false;  // everything is done, but the answer doesn't arrive
        int status = 0;     // if not 0, this is the answer, and nothing else is done
        std::string body;
    };
    void AddFault(Fault fault);
    void EndFaults();
    /// As if the player had signed in on another device.
    void EndSessions(const std::string& openId);
    /// `asset` is named as in the answers' balances: "COPPER".
    void GiveAssets(const std::string& openId, const std::string& asset, int64_t amount);
    /// Keeps a reward for the player until the game reports it as done.
    void GiveReward(const std::string& openId, const std::string& id, const std::string& message,
                    const std::string& command, const std::string& argument);
    /// How many events the game has reported by that name; with a key, only those with that value.
    int64_t CountEvents(const std::string& event, const std::string& key = "", const std::string& value = "");

private:
    struct Http;
    std::unique_ptr<Http> m_http;
};
