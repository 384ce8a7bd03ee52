#pragma once
#include <string_view>

#include "engine/core/Event.h"
#include "engine/platform/DeveloperOption.h"

/// Options for developers, by category: on the screen, and as the console command "option NAME [VALUE]".
struct DeveloperPanel {
    /// Adds rows to a category. Names must be unique.
    static void Add(std::string_view category, std::vector<DeveloperOption> options);

    /// Sorted by category, then by their position, then in the order in which they were added.
    static const std::vector<DeveloperOption>& Options();
    /// Runs an action or sets a value.
    static void Use(std::string_view name, const std::string& value = {});
    /// Called with the name of each option that was set.
    static Event<std::string>& OnPropertyChanged();

    /// Pinned options come first in the panel, too.
    static void Pin(std::string_view name, bool isPinned = true);
    static std::vector<std::string> Pinned();  // in the order of `Options`
    /// For the next start; leaves out options that no longer exist.
    static void SavePins();
    static void LoadPins();

    /// While it is open, the game gets no input.
    static void Show(bool isShown);
    static bool IsShown();
    /// Makes three quick taps in the screen's upper left corner open it; a tap outside closes it.
    static void EnableGesture();
};
