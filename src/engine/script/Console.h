#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The named values and commands that play scripts, tests and the developer's console use. Each folder adds
/// its own when it registers; they stay for the process. A name that is taken throws.
struct Console {
    using Value = std::string (*)();
    using Command = void (*)(const std::vector<std::string>& words);  // without the command's name

    static void AddValue(std::string_view name, Value value);
    static void AddCommand(std::string_view name, Command command);
    static std::optional<std::string> Get(std::string_view name);
    /// Runs a command, its name first; throws `RangeError` for an unknown one.
    static void Run(std::vector<std::string> words);

    /// Words between blanks; one in quotes may hold blanks, and \" is a quote that it shows.
    static std::vector<std::string> Split(std::string_view line);
};
