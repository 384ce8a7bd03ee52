#pragma once

/// A part of a screen that depends on the player's language. It is told of each switch, also while its node
/// is off.
struct IFollowsLanguage {
    virtual ~IFollowsLanguage() = default;
    virtual void ShowLanguage() = 0;
};
