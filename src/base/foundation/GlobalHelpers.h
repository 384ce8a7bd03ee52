#pragma once
#include <cmath>
#include <string>
#include <string_view>

#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"
#include "engine/text/DateTime.h"

void ReportEnumError(std::string_view text, const std::string& enumName);
void ReportNothingPicked();

/// Small helpers for the whole game, available as members of `Globals`. Most of the game's random draws use
/// this generator, the others `EngineRandom`; setting a seed makes both repeatable.
class GlobalHelpers {
public:
    static constexpr const char* k_homeLevelID = "Level_Home";

    struct RandomState {
        RandomState();
        uint64_t state;
    };
    static RandomState& Generator() { return Static<RandomState>(); }
    static void SeedRandom(uint32_t seed);

    static float RandomFloat();  // 0 to 1, both included
    static float Random(float min, float max) { return (max - min) * RandomFloat() + min; }
    static float Random(float max) { return Random(0, max); }
    static bool Chance(float chanceOfSuccess) { return RandomFloat() <= chanceOfSuccess; }
    static bool CoinFlip() { return Random(0, 1) > 0.5f; }
    static float RandomSignFlip(float f) { return CoinFlip() ? f : -f; }
    /// Both bounds included.
    static int RandomInt(int min, int max);

    template <class T>
    static T RandomElement(const List<T>& list) {
        return list.IsEmpty() ? T() : list[RandomInt(0, list.Count() - 1)];
    }
    template <class T>
    static T RemoveRandomElement(List<T>& list) {
        if (list.IsEmpty()) return T();
        int index = RandomInt(0, list.Count() - 1);
        T element = list[index];
        list.RemoveAt(index);
        return element;
    }
    template <class T>
    static List<T> RandomizedListCopy(List<T> list) {
        List<T> result;
        while (!list.IsEmpty()) result.Add(RemoveRandomElement(list));
        return result;
    }
    /// A key, drawn with a chance proportional to its weight.
    template <class T>
    static T RandomElementWeighted(const Map<T, float>& weights) {
        float sum = 0;
        for (auto& entry : weights) sum += entry.value;
        float draw = weights.IsEmpty() ? 0 : Random(sum), running = 0;
        T last{};
        for (auto& entry : weights) {
            last = entry.key;
            running += entry.value;
            if (draw <= running) return last;
        }
        if (!weights.IsEmpty()) ReportNothingPicked();  // negative weights can lead here
        return last;
    }

    /// The member with that name; the value 0 (reported) if there is none.
    template <NamedEnum T>
    static T GetEnumValue(std::string_view text) {
        if (text.empty()) return T();
        auto value = ParseEnum<T>(text);
        if (!value) ReportEnumError(text, EnumInfoOf(T()).Name());
        return value.value_or(T());
    }
    template <class T>
    static bool EnumSettingEnabled(T setting, T key) {
        return (int(setting) & int(key)) == int(key);
    }
    template <class T>
    static void SetEnumSetting(T& setting, T key, bool enabled) {
        setting = T(enabled ? int(setting) | int(key) : int(setting) & ~int(key));
    }

    static bool IsEven(int number) { return (number & 1) == 0; }
    static bool IsOdd(int number) { return number % 2 == 1; }  // never true for negative numbers
    static bool IsFloatNearZero(float f) { return -1e-8f < f && f < 1e-8f; }
    /// Cut, not rounded, to that many decimals.
    static float Truncate(float f, int decimalPlaces) {
        int power = ToInt(std::pow(10.0f, float(decimalPlaces)));
        return float(ToInt(float(power) * f)) / float(power);
    }
    static float Lerp(float a, float b, float weight) { return b * weight + (1 - weight) * a; }
    static double LerpDouble(double a, double b, double weight) { return b * weight + (1 - weight) * a; }
    static float GetRemainder(float f) { return std::abs(f) - std::floor(std::abs(f)); }
    /// From 0 to 1, slowly at both ends.
    static float SCurve_Cubic(float x) { return x * x * (3 - 2 * x); }
    static float SCurve_Quintic(float x) { return x * x * x * (10 + x * (6 * x - 15)); }
    /// Above -1, up to 1: a fixed value for each seed.
    static float IntegerNoise(int seed);
    /// The same, but continuous between whole seeds.
    static float CoherentNoise(float seed);

    static std::string FormatWithCommas(int64_t number);
    /// Adds to a list of things for the player, such as "Daisy Nest x4 + Coin".
    static void AddToNames(std::string& names, const std::string& name, int count);
    static std::string StripPathToFilename(std::string_view filepath);
    static std::string StripExtensionFromFilename(std::string_view filename);
    static std::string StripPathAndFileExtension(std::string_view filepath);
    static std::string TruncateFloatString(std::string f, int truncateToNumDecimals);
    static std::string GetRepeatedCharacterString(char c, int timesToRepeat);
    static std::string BetterEscapeURL(std::string_view url);

    static bool IsToday(DateTime date);  // compares it, as written, with the date in UTC
    static int DaysAgo(DateTime dateInPast);
    /// The local midnight at the start of that day, without a time zone.
    static DateTime DaysInTheFuture(int days);
    /// The same midnight, but with the days counted from the date in UTC, and as a moment in UTC.
    static DateTime DaysInTheFutureNetwork(int days);
    static double NextDayCoolDown();  // seconds until the next local midnight

    /// Opens the player's mail program with a letter to the developers. False if there is none.
    static bool SendFeedbackEmail_General(std::string_view emailSubject);

    /// Progress for developers; silent in a player's build.
    static void LogMessage(std::string_view message);
};
