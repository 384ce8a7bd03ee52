#pragma once
#include <string_view>

#include "engine/core/Event.h"
#include "engine/platform/DeveloperOption.h"

/// Options for developers, by category: on the screen, and as the console's command "option NAME [VALUE]".
struct DeveloperPanel {
    /// Adds rows to a category. Each name is there once.
    static void Add(std::string_view category, std::vector<DeveloperOption> options);

    /// Categories by name, in each the options by their order and then as they were added.
    static const std::vector<DeveloperOption>& Options();
    /// Runs an action or sets a value.
    static void Use(std::string_view name, const std::string& value = {});
    /// Tells the name of each option whose value was set.
    static Event<std::string>& OnPropertyChanged();

    /// Pinned options come first in the panel, too.
    static void Pin(std::string_view name, bool isPinned = true);
    static std::vector<std::string> Pinned();  // in the order of `Options`
    /// For the next start; options that are no more there are left out.
    static void SavePins();
    static void LoadPins();

    /// While it is shown the game gets no input.
    static void Show(bool isShown);
    static bool IsShown();
    /// From now on three quick taps into the screen's upper left corner open it; a tap beside it closes it.
    static void EnableGesture();
};
