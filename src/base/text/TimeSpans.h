#pragma once
#include <string>

/// The time left until something ends, as players read it. If it is over, 0 seconds.
struct TimeSpans {
    /// The two largest units: "2 d 3 h" or "59 s".
    static std::string Format(double seconds);
    /// The same without days: "51 h 3 min".
    static std::string FormatWithUnits(double seconds);
    /// For a visible running clock: "51 h 3 min 20 s", "0 min 59 s".
    static std::string FormatToTheSecond(double seconds);
};
