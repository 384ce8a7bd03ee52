#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Enum.h"
#include "engine/core/Text.h"

/// Given; nothing in the game uses it.
struct StringUtils {
    // Latin letters and digits only; false for an empty text.
    static bool IsAlpha(std::string_view text);
    static bool IsAlphaNumeric(std::string_view text);
    static bool IsAlphaNumericWithUnderscore(std::string_view text);

    /// Base64 of 4 bytes with the text's length, then its gzip stream.
    static std::string CompressGZIP(std::string_view text);
    static std::optional<std::string> DecompressGZIP(std::string_view packed);
};

struct CommonUtils {
    template <NamedEnum E>
    static std::string EnumToString(E value, bool lowerCase) {
        std::string text = EnumText(value);
        return lowerCase ? LowerCase(text) : text;
    }
    /// Ignores case; throws for a text that names no member.
    template <NamedEnum E>
    static E ParseEnum(std::string_view text) {
        for (const EnumInfo::Value& value : EnumInfoOf(E()).Values())
            if (LowerCase(value.name) == LowerCase(text)) return E(value.value);
        ThrowNoSuchName(text, EnumInfoOf(E()).Name());
    }

private:
    [[noreturn]] static void ThrowNoSuchName(std::string_view text, const std::string& enumName);
};
