#pragma once

/// Reports a start that gets stuck.
struct ComponentLoadingDebug {
    /// Call these when the first scene is there, and then the game loader.
    static void EnterAppLoader();
    static void EnterGameLoader();
};
