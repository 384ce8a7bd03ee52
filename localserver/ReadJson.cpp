#include "localserver/ReadJson.h"

#include <nlohmann/json.hpp>

#include "localserver/Call.h"

namespace localserver {
using Json = nlohmann::ordered_json;

Json ReadJson(const std::string& text, const char* code) {
    constexpr size_t k_longest = 1 << 20;
    constexpr int k_deepest = 200;  // as in the game's own reader
    if (text.size() > k_longest) throw Refusal{400, code};
    auto check = [&](int depth, Json::parse_event_t event, const Json&) {
        bool isOpening =
            event == Json::parse_event_t::object_start || event == Json::parse_event_t::array_start;
        if (isOpening && depth >= k_deepest) throw Refusal{400, code};
        return true;
    };
    Json json = Json::parse(text, check, false);
    if (json.is_discarded()) throw Refusal{400, code};
    return json;
}

std::string TextIn(const Json& object, const char* name) {
    auto member = object.find(name);
    return member != object.end() && member->is_string() ? member->get<std::string>() : "";
}

}  // namespace localserver
