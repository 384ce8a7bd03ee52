#pragma once
#include <string>
#include <string_view>

#include "engine/core/Callback.h"

/// Tests names in Latin letters, also where digits and signs stand for letters.
struct ProfanityCheck {
    static bool IsProfane(std::string_view input);
    /// Small letters, blanks and hyphens only: "B4d-N@me" is "bad-name".
    static std::string GetReducedInput(std::string_view input);
    /// Tells the player, over the present popup.
    static void ShowNameNotAllowedModal(std::string_view input, Callback<void()> onClosed = {});
};
