#pragma once

/// A part of a screen that depends on the player's language. It is notified of each switch, even
/// while its node is off.
struct IFollowsLanguage {
    virtual ~IFollowsLanguage() = default;
    virtual void ShowLanguage() = 0;
};
