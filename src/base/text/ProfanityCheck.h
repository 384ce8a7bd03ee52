#pragma once
#include <string>
#include <string_view>

#include "engine/core/Callback.h"

/// Checks names in Latin letters, including those with digits and symbols instead of letters.
struct ProfanityCheck {
    static bool IsProfane(std::string_view input);
    /// Lower-case letters, spaces and hyphens only: "B4d-N@me" becomes "bad-name".
    static std::string GetReducedInput(std::string_view input);
    /// Tells the player, on top of the current popup.
    static void ShowNameNotAllowedModal(std::string_view input, Callback<void()> onClosed = {});
};
