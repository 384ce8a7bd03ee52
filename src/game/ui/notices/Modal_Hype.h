#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Shared.h"

class ModalDialogDefinition;

/// Announces something special to players in a chosen group. Called when the player's groups become known.
struct Modal_Hype {
    static constexpr const char* HYPE_SEGMENT = "VIPER_USER";
    static constexpr const char* HYPE_POPUP_SHOWN = "hypePopupShown";
    static constexpr const char* HYPE_POPUP_MAX_SHOW_COUNT = "hypePopupMaxShowCount";

    // Empty for an unsupported language.
    static std::string GetTitle(std::string_view languageCode);
    static std::string GetDesc(std::string_view languageCode);

    /// Waits until the player has time, and repeats it as often as the stored number says.
    static void Show(const std::vector<std::string>& segments);
    static Shared<ModalDialogDefinition> TakeDue();
};
