#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Ref.h"

class Node;

/// The candidates for the place; the last one wins.
ENUM(HUDButtonSharedSpotIDs, NONE, Discovery, Ad, DailyGems)

/// A button for the shared place. Its folder registers it.
struct HUDSpotButton {
    HUDButtonSharedSpotIDs id = HUDButtonSharedSpotIDs::NONE;
    bool (*wantsToShow)() = nullptr;
    Ref<Node> (*view)() = nullptr;  // none if the screen doesn't have one
};

/// One place at the right edge of the screen, for the day's news: shows at most one of its buttons.
struct HUDButtonSpotManager {
    static void Add(const HUDSpotButton& button);
    static HUDButtonSharedSpotIDs GetButtonThatShouldBeShowing();
    /// Call it when any button's conditions have changed.
    static void UpdateButtonVisibility();
};
