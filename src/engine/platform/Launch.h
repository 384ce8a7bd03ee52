#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// How the player, or a script, started the game.
struct LaunchOptions {
    bool isHeadless = false;         // no display; time passes in fixed steps
    std::string script;              // a file of touches and commands to play
    std::string pictures = "out";    // the folder where scripts write pictures
    std::string data;                // the player's data
    std::string card;                // the storage card; empty for none
    std::string server;              // empty for the one inside
    std::string language;            // "de"; empty for the system's
    std::optional<uint64_t> seed;    // always set in a headless run
    std::optional<uint64_t> late;    // the seed by which answers come late; only in a headless run
    std::optional<uint64_t> uneven;  // the seed by which frames last unevenly; only in a headless run

    /// Nobody plays.
    bool IsAutomatic() const { return isHeadless || !script.empty(); }

    static const LaunchOptions& Get();
};

/// Plays the game from its first scene until it ends; answers the program's exit code. What the folders
/// register must be there already.
int RunApp(int argc, char** argv, std::string_view firstScene);
