#pragma once
#include <string>

#include "engine/core/Task.h"

/// A question that the device itself asks, above everything that the game shows, from the first frame on. The
/// game runs on, but gets no input meanwhile. Several wait for each other.
struct NativeDialog {
    /// True for the first button; the back key takes the second.
    static Task<bool> Show(std::string title, std::string text, std::string yes, std::string no);
    /// The title and text that are being shown; empty for none.
    static std::string Shown();
    /// For scripts and tests: presses a button of the open dialog; without one it throws. In a headless run
    /// the first button is taken when nobody presses any for a while.
    static void Answer(bool yes);
};

/// A short note at the lower edge of the screen, for two seconds.
void ShowNativeToast(std::string text);
