#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Shared.h"

class ModalDialogDefinition;

/// Tells players of a chosen group that something special will come to them. Whoever learns of which groups a
/// player is calls it.
struct Modal_Hype {
    static constexpr const char* HYPE_SEGMENT = "VIPER_USER";
    static constexpr const char* HYPE_POPUP_SHOWN = "hypePopupShown";
    static constexpr const char* HYPE_POPUP_MAX_SHOW_COUNT = "hypePopupMaxShowCount";

    // Empty for a language that it doesn't speak.
    static std::string GetTitle(std::string_view languageCode);
    static std::string GetDesc(std::string_view languageCode);

    /// Once the player has time for it, and so often as the stored number says.
    static void Show(const std::vector<std::string>& segments);
    static Shared<ModalDialogDefinition> TakeDue();
};
