#include "engine/script/Console.h"

#include <map>

#include "engine/core/Errors.h"

namespace {
struct Tables {
    std::map<std::string, Console::Value, std::less<>> values;
    std::map<std::string, Console::Command, std::less<>> commands;
};
Tables& Get() {
    static auto* tables = new Tables;
    return *tables;
}
}  // namespace

void Console::AddValue(std::string_view name, Value value) {
    if (!::Get().values.emplace(name, value).second)
        throw InvalidOperation("the value " + std::string(name) + " is registered twice");
}
void Console::AddCommand(std::string_view name, Command command) {
    if (!::Get().commands.emplace(name, command).second)
        throw InvalidOperation("the command " + std::string(name) + " is registered twice");
}

std::optional<std::string> Console::Get(std::string_view name) {
    auto found = ::Get().values.find(name);
    return found == ::Get().values.end() ? std::nullopt : std::optional(found->second());
}

void Console::Run(std::vector<std::string> words) {
    if (words.empty()) return;
    auto found = ::Get().commands.find(words[0]);
    if (found == ::Get().commands.end()) throw RangeError("there is no command " + words[0]);
    words.erase(words.begin());
    found->second(words);
}

std::vector<std::string> Console::Split(std::string_view line) {
    std::vector<std::string> words;
    bool isQuoted = false, isInWord = false;
    for (size_t i = 0; i < line.size(); ++i) {
        bool isEscaped = line.substr(i, 2) == "\\\"";
        char c = line[isEscaped ? ++i : i];
        if (c == '"' && !isEscaped) {
            isQuoted = !isQuoted;
            if (isQuoted && !isInWord) words.emplace_back();
            isInWord = true;
        } else if (!isQuoted && (c == ' ' || c == '\t' || c == '\r')) {
            isInWord = false;
        } else {
            if (!isInWord) words.emplace_back();
            isInWord = true;
            words.back() += c;
        }
    }
    return words;
}
