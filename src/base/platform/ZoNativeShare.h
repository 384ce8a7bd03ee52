#pragma once
#include <string_view>

/// Given; nothing in the game uses it.
struct ZoNativeShare {
    /// Passes a text to the device, for the player to send to somebody: here, as a mail.
    static void Share(std::string_view text);
};
