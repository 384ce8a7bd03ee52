#pragma once

/// The things that the player takes along into an event's level.
struct EnterLevelItems {
    /// Once on each device, when the camp's save is there: the list may name things that are gone.
    static void CheckEventLevelPanelBug();
};
