#pragma once

/// Reports a start that hangs.
struct ComponentLoadingDebug {
    /// The first scene is there, and then the game loader.
    static void EnterAppLoader();
    static void EnterGameLoader();
};
