#include "engine/core/Fields.h"

#include "engine/core/Json.h"
#include "engine/core/MathTypes.h"

const FieldInfo* FieldList::Find(std::string_view name) const {
    for (const FieldInfo& field : m_fields)
        if (field.name == name) return &field;
    return nullptr;
}

const HandlerInfo* FieldList::FindHandler(std::string_view name) const {
    for (const HandlerInfo& handler : m_handlers)
        if (handler.name == name) return &handler;
    return nullptr;
}

namespace {
/// Numbers in an array: "[1, 2]" for a vector.
std::string ReadNumbers(const Json& json, std::initializer_list<float*> numbers, int least) {
    if (!json.IsArray() || json.Count() < least || json.Count() > int(numbers.size()))
        return "expected an array of " + std::to_string(least) + " to " + std::to_string(numbers.size()) +
               " numbers";
    int index = 0;
    for (float* number : numbers) {
        if (index == json.Count()) break;
        if (!json[index].IsNumber()) return "expected numbers";
        *number = float(json[index++].AsFloat());
    }
    return {};
}
}  // namespace

std::string ValueJson<Json>::Read(const Json& json, Json& value) {
    value = json;
    return {};
}
Json ValueJson<Json>::Write(const Json& value) {
    return value;
}
std::string ValueJson<Vector2>::Read(const Json& json, Vector2& v) {
    return ReadNumbers(json, {&v.x, &v.y}, 2);
}
Json ValueJson<Vector2>::Write(const Vector2& v) {
    return Json::MakeArray({v.x, v.y});
}
std::string ValueJson<Vector3>::Read(const Json& json, Vector3& v) {
    return ReadNumbers(json, {&v.x, &v.y, &v.z}, 2);
}
Json ValueJson<Vector3>::Write(const Vector3& v) {
    return Json::MakeArray({v.x, v.y, v.z});
}
std::string ValueJson<Rect>::Read(const Json& json, Rect& rect) {
    return ReadNumbers(json, {&rect.x, &rect.y, &rect.width, &rect.height}, 4);
}
Json ValueJson<Rect>::Write(const Rect& rect) {
    return Json::MakeArray({rect.x, rect.y, rect.width, rect.height});
}
std::string ValueJson<Range>::Read(const Json& json, Range& range) {
    if (json.IsNumber()) {
        range.min = range.max = float(json.AsFloat());
        return {};
    }
    return ReadNumbers(json, {&range.min, &range.max}, 2);
}
Json ValueJson<Range>::Write(const Range& range) {
    return Json::MakeArray({range.min, range.max});
}

// "#rrggbb" or "#rrggbbaa".
std::string ValueJson<Color>::Read(const Json& json, Color& color) {
    const std::string& text = json.AsText();
    bool valid = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
                 text.find_first_not_of("0123456789abcdefABCDEF", 1) == text.npos;
    if (!valid) return "no such value: " + json.Text() + "; a colour is \"#ffc234\"";
    unsigned long bits = std::stoul(text.substr(1), nullptr, 16);
    if (text.size() == 7) bits = bits << 8 | 0xff;
    color = Color::FromBytes(bits >> 24 & 0xff, bits >> 16 & 0xff, bits >> 8 & 0xff, bits & 0xff);
    return {};
}
Json ValueJson<Color>::Write(const Color& color) {
    std::string text = "#";
    for (float part : {color.r, color.g, color.b, color.a}) {
        int byte = RoundToInt(Clamp01(part) * 255);
        for (int digit : {byte / 16, byte % 16}) text += "0123456789abcdef"[digit];
    }
    return text;
}
