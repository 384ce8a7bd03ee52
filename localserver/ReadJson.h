#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>

namespace localserver {

/// Refuses with the code anything that isn't JSON, or is longer or nested deeper than what the game sends:
/// deep nesting takes stack and time, and the server runs inside the game.
nlohmann::json ReadJson(const std::string& text, const char* code);
/// Returns a member of an object; empty if it isn't a text.
std::string TextIn(const nlohmann::json& object, const char* name);

}  // namespace localserver
