#pragma once
#include <string>

#include "engine/core/Task.h"

/// A question from the device itself, above everything that the game shows, even in its first frame. The game
/// continues, but gets no input. Several questions wait for each other.
struct NativeDialog {
    /// True for the first button; the back key means the second.
    static Task<bool> Show(std::string title, std::string text, std::string yes, std::string no);
    /// The title and text of the current question; empty if there is none.
    static std::string Shown();
    /// Whether a question was answered less than that many seconds ago.
    static bool HasJustClosed(double seconds);
    /// For scripts and tests: presses a button of the open dialog; throws if there is none. In a headless
    /// run, the first button is pressed automatically after a while.
    static void Answer(bool yes);
};

/// Shows a short note at the lower edge of the screen, for two seconds.
void ShowNativeToast(std::string text);
