#include "text/TimeSpans.h"

#include <algorithm>

#include "engine/text/Format.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

std::string TimeSpans::Format(double span) {
    int64_t seconds = int64_t(std::max(span, 0.0)), days = seconds / 86400, hours = seconds / 3600 % 24,
            minutes = seconds / 60 % 60;
    auto text = [](const std::string& unit, int64_t count) { return ::Format(unit, count); };
    auto both = [](const std::string& first, const std::string& rest) {
        return ::Format(Texts::Time_Both(), first, rest);
    };
    if (days) return both(text(Texts::Time_Day_Plural(), days), text(Texts::Time_Hour_Plural(), hours));
    if (hours)
        return both(text(Texts::Time_Hour_Plural(), hours), text(Texts::Time_Minute_Plural(), minutes));
    std::string rest = text(Texts::Time_Second_Plural(), seconds % 60);
    return minutes ? both(text(Texts::Time_Minute_Plural(), minutes), rest) : rest;
}

std::string TimeSpans::FormatWithUnits(double span) {
    int64_t seconds = int64_t(std::max(span, 0.0)), hours = seconds / 3600, minutes = seconds / 60 % 60;
    if (hours)
        return ::Format(Texts::Time_Hour_Unit(), hours) + " " + ::Format(Texts::Time_Minute_Unit(), minutes);
    std::string rest = ::Format(Texts::Time_Second_Unit(), seconds % 60);
    return minutes ? ::Format(Texts::Time_Minute_Unit(), minutes) + " " + rest : rest;
}

std::string TimeSpans::FormatToTheSecond(double span) {
    int64_t seconds = int64_t(std::max(span, 0.0)), hours = seconds / 3600;
    std::string rest = ::Format(Texts::Time_Second_Unit(), seconds % 60);
    if (span > 0) rest = ::Format(Texts::Time_Minute_Unit(), seconds / 60 % 60) + " " + rest;
    return hours ? ::Format(Texts::Time_Hour_Unit(), hours) + " " + rest : rest;
}
