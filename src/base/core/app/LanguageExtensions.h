#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/platform/Device.h"

/// The languages of the service framework; the game has more.
ENUM(Language, NONE, DE, EN, ES, FR, IT, PT_BR, RU, TR)

/// Given; nothing in the game uses it.
struct LanguageExtensions {
    /// The language's own name for itself; English for none.
    static std::string GetName(Language language);
    static Language ToLanguage(SystemLanguage language);
};
