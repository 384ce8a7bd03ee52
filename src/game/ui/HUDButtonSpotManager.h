#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Ref.h"

class Node;

/// Who may have the place; a later one wins it.
ENUM(HUDButtonSharedSpotIDs, NONE, Discovery, Ad, DailyGems)

/// A button of the shared place. Its folder adds it at registration.
struct HUDSpotButton {
    HUDButtonSharedSpotIDs id = HUDButtonSharedSpotIDs::NONE;
    bool (*wantsToShow)() = nullptr;
    Ref<Node> (*view)() = nullptr;  // none where the screen hasn't one
};

/// One place at the right edge of the screen, for what the day brings: at most one of its buttons shows.
struct HUDButtonSpotManager {
    static void Add(const HUDSpotButton& button);
    static HUDButtonSharedSpotIDs GetButtonThatShouldBeShowing();
    /// Whoever changes what a button wants calls this.
    static void UpdateButtonVisibility();
};
