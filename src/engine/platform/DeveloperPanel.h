#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/text/Numbers.h"

ENUM(OptionKind, Action, Toggle, Number, Text, Choice)

/// One line of the developer's panel. Values travel as text.
struct DeveloperOption {
    std::string category, name;
    OptionKind kind = OptionKind::Action;
    int order = 0;                    // within its category
    Callback<void()> run;             // of an action
    Callback<std::string()> get;      // of the others
    Callback<void(std::string)> set;  // throws for what it doesn't take
    std::vector<std::string> choices;
    bool isPinned = false;
};

/// Options for developers, by category: on the screen, and as the console's command "option NAME [VALUE]".
struct DeveloperPanel {
    static void Add(DeveloperOption option);
    static void AddAction(std::string category, std::string name, Callback<void()> run, int order = 0) {
        Add({std::move(category), std::move(name), OptionKind::Action, order, std::move(run), {}, {}, {}});
    }
    /// A field of the owner: a bool, a number, a text or a named enum.
    template <class T, class V>
    static void AddField(std::string category, std::string name, T* owner, V T::*field, int order = 0);

    /// Categories by name, in each the options by their order and then as they were added.
    static std::vector<DeveloperOption> Options();
    /// Runs an action or sets a value.
    static void Use(std::string_view name, const std::string& value = {});

    static void Pin(std::string_view name, bool isPinned = true);
    static std::vector<std::string> Pinned();  // in the order of `Options`

    static void Show(bool isShown);
    static bool IsShown();
    static Event<bool>& ShownChanged();
    /// From now on three quick taps into the screen's upper left corner open and close it.
    static void EnableGesture();

private:
    [[noreturn]] static void Refuse(const std::string& value);
};

template <class T, class V>
void DeveloperPanel::AddField(std::string category, std::string name, T* owner, V T::*field, int order) {
    DeveloperOption option{std::move(category), std::move(name), OptionKind::Number, order, {}, {}, {}, {}};
    if constexpr (std::same_as<V, std::string>) {
        option.kind = OptionKind::Text;
        option.get = {owner, [=] { return owner->*field; }};
        option.set = {owner, [=](std::string text) { owner->*field = text; }};
    } else if constexpr (NamedEnum<V>) {
        option.kind = OptionKind::Choice;
        for (const EnumInfo::Value& value : EnumInfoOf(V()).Values()) option.choices.push_back(value.name);
        option.get = {owner, [=] { return EnumText(owner->*field); }};
        option.set = {owner, [=](std::string text) {
                          auto value = ParseEnum<V>(text);
                          value ? void(owner->*field = *value) : Refuse(text);
                      }};
    } else {
        if constexpr (std::same_as<V, bool>) option.kind = OptionKind::Toggle;
        option.get = {owner, [=] { return ToText(owner->*field); }};
        option.set = {owner, [=](std::string text) { owner->*field = Parse<V>(text); }};
    }
    Add(std::move(option));
}
