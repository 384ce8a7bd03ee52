#include "core/app/StringUtils.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/text/Codecs.h"
#include "foundation/ByteReader.h"

namespace {
bool IsLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool IsLetterOrDigit(char c) {
    return IsLetter(c) || (c >= '0' && c <= '9');
}
}  // namespace

bool StringUtils::IsAlpha(std::string_view text) {
    return !text.empty() && std::ranges::all_of(text, IsLetter);
}
bool StringUtils::IsAlphaNumeric(std::string_view text) {
    return !text.empty() && std::ranges::all_of(text, IsLetterOrDigit);
}
bool StringUtils::IsAlphaNumericWithUnderscore(std::string_view text) {
    return !text.empty() && std::ranges::all_of(text, [](char c) { return c == '_' || IsLetterOrDigit(c); });
}

std::string StringUtils::CompressGZIP(std::string_view text) {
    ByteWriter bytes;
    bytes.Value(int32_t(text.size()));
    bytes.Raw(Gzip(text));
    return ToBase64(bytes.Bytes());
}

std::optional<std::string> StringUtils::DecompressGZIP(std::string_view packed) {
    auto bytes = FromBase64(packed);
    if (!bytes || bytes->size() < sizeof(int32_t)) return {};
    auto text = Gunzip(std::string_view(*bytes).substr(sizeof(int32_t)));
    return text && int32_t(text->size()) == ByteReader(*bytes).Int32() ? text : std::nullopt;
}

void CommonUtils::ThrowNoSuchName(std::string_view text, const std::string& enumName) {
    throw FormatError(enumName + " has no " + std::string(text));
}
