#include "engine/text/SaveText.h"

#include "engine/text/Utf8.h"

namespace {
void AppendEscape(std::string& to, uint32_t unit) {
    to += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) to += "0123456789abcdef"[unit >> shift & 15];
}

/// Half of an escaped character outside the first 65,536, without its other half, as left when a text is cut
/// in the middle. It becomes the sign for an unknown character; refusing it would lose the whole file.
std::string WithoutHalfCharacters(std::string_view text) {
    std::string result(text);
    auto unitAt = [&](size_t at) -> unsigned {
        if (result.compare(at, 2, "\\u") != 0 || at + 6 > result.size()) return 0;
        return unsigned(std::strtoul(result.substr(at + 2, 4).c_str(), nullptr, 16));
    };
    for (size_t at = 0; (at = result.find('\\', at)) != result.npos;) {
        unsigned unit = unitAt(at);
        bool isHigh = unit >> 10 == 0xd800 >> 10, isLow = unit >> 10 == 0xdc00 >> 10;
        bool isPair = isHigh && at + 6 < result.size() && unitAt(at + 6) >> 10 == 0xdc00 >> 10;
        if ((isHigh && !isPair) || isLow) result.replace(at + 2, 4, "fffd");
        at += isPair ? 12 : 2;
    }
    return result;
}
}  // namespace

void AppendSaveText(std::string& to, std::string_view text) {
    to += '"';
    while (!text.empty()) {
        if (text[0] >= 32 && text[0] < 127 && text[0] != '"' && text[0] != '\\') {
            to += text[0];
            text.remove_prefix(1);
            continue;
        }
        char32_t character = TakeCharacter(text);
        switch (character) {
            case '"': to += "\\\""; break;
            case '\\': to += "\\\\"; break;
            case '\b': to += "\\b"; break;
            case '\f': to += "\\f"; break;
            case '\n': to += "\\n"; break;
            case '\r': to += "\\r"; break;
            case '\t': to += "\\t"; break;
            default:
                if (character < 0x10000) {
                    AppendEscape(to, character);
                } else {
                    AppendEscape(to, 0xd800 + ((character - 0x10000) >> 10));
                    AppendEscape(to, 0xdc00 + (character & 0x3ff));
                }
        }
    }
    to += '"';
}

Json ParseSaveText(std::string_view text) {
    bool hasHalves = text.find("\\ud") != text.npos || text.find("\\uD") != text.npos;
    return hasHalves ? Json::Parse(WithoutHalfCharacters(text)) : Json::Parse(text);
}
