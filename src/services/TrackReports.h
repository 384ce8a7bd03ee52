#pragma once
#include <fmt/format.h>

#include <string>

#include "engine/core/Event.h"
#include "services/InnerMetrics.h"

/// Where the game tells of play, for whoever collects it: "SpendGems DragonHome 5". Nobody does yet. It is
/// silent about players who don't want to be measured.
struct TrackReports {
    static Event<std::string>& Heard() {
        struct Listeners {
            Event<std::string> heard;
        };
        return Static<Listeners>().heard;
    }
    template <class... T>
    static void Tell(std::string what, const T&... values) {
        if (!InnerMetrics::S().MetricsOn || Heard().IsEmpty()) return;
        ((what += fmt::format(" {}", values)), ...);
        Heard().CallEach("TrackReports", what);
    }
};
