#include "foundation/Ranges.h"

#include <fmt/format.h>

#include "engine/core/Json.h"
#include "foundation/GlobalHelpers.h"

float RangeF::Random() const {
    return GlobalHelpers::Random(Min, Max);
}
int RangeI::Random() const {
    return GlobalHelpers::RandomInt(Min, Max);
}
std::string RangeF::ToString() const {
    return fmt::format("RangeF: ({}, {})", Min, Max);
}
std::string RangeI::ToString() const {
    return fmt::format("RangeI: [{}, {}]", Min, Max);
}
std::string RangeI::ToReadableString() const {
    return Min == Max ? std::to_string(Min) : fmt::format("{}-{}", Min, Max);
}

void UberBounds::CenterOn(float x, float y) {
    float halfWidth = HalfWidth(), halfHeight = HalfHeight();
    *this = {x - halfWidth, x + halfWidth, y - halfHeight, y + halfHeight};
}

namespace {
/// [2, 5], or one number for both ends.
template <class R>
std::string ReadRange(const Json& json, R& range) {
    const Json& min = json.IsArray() ? json[0] : json;
    const Json& max = json.IsArray() ? json[1] : json;
    if (!min.IsNumber() || !max.IsNumber() || json.Count() > 2) return "expected a number or two";
    range = {decltype(range.Min)(min.AsFloat()), decltype(range.Max)(max.AsFloat())};
    return {};
}
}  // namespace

std::string ValueJson<RangeF>::Read(const Json& json, RangeF& range) {
    return ReadRange(json, range);
}
Json ValueJson<RangeF>::Write(const RangeF& range) {
    return Json::MakeArray({range.Min, range.Max});
}
std::string ValueJson<RangeI>::Read(const Json& json, RangeI& range) {
    return ReadRange(json, range);
}
Json ValueJson<RangeI>::Write(const RangeI& range) {
    return Json::MakeArray({range.Min, range.Max});
}
