#pragma once
#include <algorithm>
#include <limits>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "engine/text/Numbers.h"

ENUM(OptionKind, Action, Toggle, Number, Text, Choice)

template <auto member>
struct FieldOf {};
/// The value of that field in `Static<T>()`.
template <auto member>
inline constexpr FieldOf<member> Field{};

/// One row of the developer panel. Scripts, the console and pins use its name, people its label. The last
/// argument is its position in the category. It is an action, which may return a task; a read-only value; a
/// bool, number, text or named enum; or a value with its own functions:
///
///     {"SpawnObj", "生成", [] { Spawn(SpawnOptions::S().ObjName); }}
///     {"CurrencyAds", "铜币", [] { return Currencies::Copper(); }}
///     {"ObjName", "物品名称", Field<&SpawnOptions::ObjName>}
///     {"DragonPower", "精灵之力", [] { return Power(); }, [](int power) { StorePower(power); }, 2}
struct DeveloperOption {
    std::string name, label, category;
    OptionKind kind = OptionKind::Action;
    int order = 0;
    Callback<void()> run;             // for actions
    Callback<std::string()> get;      // for all others: values are passed as text
    Callback<void(std::string)> set;  // throws for invalid values; none if it is read-only
    std::vector<std::string> choices;
    // For numbers: values are clamped to these bounds, and the keys Up and Down move by one step.
    double minimum = -std::numeric_limits<double>::infinity(), maximum = -minimum, increment = 1;
    bool isPinned = false, endsPlay = false;

    template <std::invocable F, class V = std::invoke_result_t<F>>
    DeveloperOption(std::string name, std::string label, F function, int order = 0)
        : name(std::move(name)), label(std::move(label)), order(order) {
        static_assert(std::is_void_v<V> || std::is_class_v<F>, "only actions without a task may be pointers");
        if constexpr (std::is_void_v<V>) {
            run = function;
        } else if constexpr (requires(V result) { result.Forget(); }) {
            run = [] { F()().Forget(); };
        } else {
            ShowAs<V>();
            get = [] { return ToWord(V(F()())); };
        }
    }

    template <std::invocable Get, std::invocable<std::invoke_result_t<Get>> Set>
    DeveloperOption(std::string name, std::string label, Get, Set, int order = 0)
        : name(std::move(name)), label(std::move(label)), order(order) {
        static_assert(std::is_class_v<Get> && std::is_class_v<Set>,
                      "only lambdas without captures can be called later");
        using V = std::decay_t<std::invoke_result_t<Get>>;
        ShowAs<V>();
        get = [] { return ToWord(V(Get()())); };
        set = [](std::string text) { Set()(FromWord<V>(text)); };
    }

    template <class T, class V, V T::*member>
    DeveloperOption(std::string name, std::string label, FieldOf<member>, int order = 0)
        : DeveloperOption(
              std::move(name), std::move(label), [] { return Static<T>().*member; },
              [](V value) { Static<T>().*member = std::move(value); }, order) {}

    /// It crashes the game, ends it or deletes the player's data: not to be tried casually.
    DeveloperOption EndsPlay() && {
        endsPlay = true;
        return std::move(*this);
    }

    DeveloperOption NumberRange(double least, double most) && {
        minimum = least;
        maximum = most;
        return std::move(*this);
    }
    DeveloperOption Increment(double step) && {
        increment = step;
        return std::move(*this);
    }
    /// The value to set for a text.
    std::string WithinBounds(const std::string& text) const {
        if (kind != OptionKind::Number) return text;
        double value = Parse<double>(text), bound = std::clamp(value, minimum, maximum);
        return value == bound ? text : ToText(bound);
    }

private:
    template <class V>
    void ShowAs() {
        kind = std::same_as<V, bool>          ? OptionKind::Toggle
               : std::same_as<V, std::string> ? OptionKind::Text
               : NamedEnum<V>                 ? OptionKind::Choice
                                              : OptionKind::Number;
        if constexpr (NamedEnum<V>)
            for (const EnumInfo::Value& value : EnumInfoOf(V()).Values()) choices.push_back(value.name);
    }
    template <class V>
    static std::string ToWord(V value) {
        if constexpr (std::same_as<V, std::string>)
            return value;
        else if constexpr (NamedEnum<V>)
            return EnumText(value);
        else
            return ToText(value);
    }
    template <class V>
    static V FromWord(std::string text) {
        if constexpr (std::same_as<V, std::string>)
            return text;
        else if constexpr (NamedEnum<V>)
            return ParseEnum<V>(text) ? *ParseEnum<V>(text) : Refuse<V>(text);
        else
            return Parse<V>(text);
    }
    template <class V>
    static V Refuse(const std::string& value) {
        throw FormatError("the option does not take " + value);
    }
};
