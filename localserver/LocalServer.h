#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// The game's server for one machine: HTTP on 127.0.0.1, and one SQLite file with all it keeps. Its methods
/// may be called on any thread.
class LocalServer {
public:
    struct Options {
        std::string data;                   // the folder of "server.db"; made when missing
        std::string package;                // where the game's packed tables are: they say what things cost
        std::vector<std::string> overlays;  // packages with further rows
        int port = 0;                       // 0: a free one
        int64_t (*now)() = nullptr;         // Unix seconds, asked on any thread; null: the machine's clock
        double patience = 60;               // seconds that a request, or the taking of its answer, may last
    };

    /// Serves from here on. Throws `std::runtime_error` when the port or the folder can't be had.
    explicit LocalServer(const Options& options);
    /// Answers what has arrived, then stops. The state stays for the next server on this folder.
    ~LocalServer();
    int Port() const;
    std::string Address() const;  // "http://127.0.0.1:8080"
    /// Its state was damaged at the start, and is as it was then, in Unix seconds; 0: what couldn't be read
    /// began anew.
    std::optional<int64_t> Restored() const;

    // Aids for tests and play scripts. Players are named by their id on the sign-in platform.

    /// What happens to requests whose path begins with `route`, until `EndFaults`. Of several the latest
    /// counts.
    struct Fault {
        std::string route;
        double delay = 0;   // seconds before the answer
        bool drop = false;  // the connection ends before anything is done
        bool lose = false;  // all is done, but the answer doesn't arrive
        int status = 0;     // not 0: this is answered, and nothing else done
        std::string body;
    };
    void AddFault(Fault fault);
    void EndFaults();
    /// As when the player signs in on another device.
    void EndSessions(const std::string& openId);
    /// `asset` as in the balances of the answers: "COPPER".
    void GiveAssets(const std::string& openId, const std::string& asset, int64_t amount);
    /// Waits for the player until the game has reported it done.
    void GiveReward(const std::string& openId, const std::string& id, const std::string& message,
                    const std::string& command, const std::string& argument);
    /// How many events the game has told under that name; of those with that value, when a key is given.
    int64_t CountEvents(const std::string& event, const std::string& key = "", const std::string& value = "");

private:
    struct Http;
    std::unique_ptr<Http> m_http;
};
