#include "localserver/ReadJson.h"

#include <nlohmann/json.hpp>

#include "localserver/Call.h"

namespace localserver {
using Json = nlohmann::json;

namespace {
/// The library could check this while reading, but then it searches a list again for each entry.
bool IsDeeperThan(int most, const std::string& text) {
    int depth = 0;
    bool isInString = false;
    for (size_t i = 0; i < text.size(); ++i) {
        char sign = text[i];
        if (sign == '"') isInString = !isInString;
        if (isInString && sign == '\\') ++i;
        if (isInString) continue;
        if (sign == '{' || sign == '[') ++depth;
        if (sign == '}' || sign == ']') --depth;
        if (depth > most) return true;
    }
    return false;
}
}  // namespace

Json ReadJson(const std::string& text, const char* code) {
    constexpr size_t k_longest = 1 << 20;
    constexpr int k_deepest = 200;  // as in the game's own reader
    if (text.size() > k_longest || IsDeeperThan(k_deepest, text)) throw Refusal{400, code};
    Json json = Json::parse(text, nullptr, false);
    if (json.is_discarded()) throw Refusal{400, code};
    return json;
}

std::string TextIn(const Json& object, const char* name) {
    auto member = object.find(name);
    return member != object.end() && member->is_string() ? member->get<std::string>() : "";
}

}  // namespace localserver
