#pragma once
#include <nlohmann/json_fwd.hpp>
#include <string>

namespace localserver {

/// Refuses with the code what is no JSON, or longer or nested deeper than anything that the game sends: the
/// deeper a text, the more stack and time it takes, and the server runs inside the game.
nlohmann::json ReadJson(const std::string& text, const char* code);
/// A member of an object; empty for anything but a text.
std::string TextIn(const nlohmann::json& object, const char* name);

}  // namespace localserver
