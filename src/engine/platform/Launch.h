#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// How the player or a script started the game.
struct LaunchOptions {
    bool isHeadless = false;         // no display; time passes in fixed steps
    std::string script;              // a file of touches and commands to play
    std::string pictures = "out";    // the folder where scripts write pictures
    std::string expected;            // the folder with pictures that scripts compare; empty for none
    std::string data;                // the player's data
    std::string card;                // the storage card; empty for none
    std::string server;              // empty for the built-in one
    std::string language;            // "de"; empty for the system's language
    std::optional<uint64_t> seed;    // always set in a headless run
    std::optional<uint64_t> late;    // seed for delaying answers; only in a headless run
    std::optional<uint64_t> uneven;  // seed for uneven frame lengths; only in a headless run

    /// Whether no human is playing.
    bool IsAutomatic() const { return isHeadless || !script.empty(); }

    static const LaunchOptions& Get();
};

/// Runs the game from its first scene until it ends, and returns the program's exit code. Folders
/// must be registered first.
int RunApp(int argc, char** argv, std::string_view firstScene);
