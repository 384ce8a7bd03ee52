#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The named values and commands used by play scripts, tests and the developers' console. Folders register
/// their own; these can't be removed. Using a name twice throws.
struct Console {
    using Value = std::string (*)();
    using Command = void (*)(const std::vector<std::string>& words);  // without the command's name

    static void AddValue(std::string_view name, Value value);
    static void AddCommand(std::string_view name, Command command);
    static std::optional<std::string> Get(std::string_view name);
    /// Runs a command, its name first; throws `RangeError` for an unknown one.
    static void Run(std::vector<std::string> words);

    /// Splits words at blanks; a word in quotes may contain blanks, and \" for a quote.
    static std::vector<std::string> Split(std::string_view line);
};
