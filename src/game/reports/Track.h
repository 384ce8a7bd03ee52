#pragma once
#include <fmt/format.h>

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "reports/InnerMetrics.h"

class DrawnObject;
class MatchObjectDefinition;

/// Where the game reports play, for a collector. There is none yet. Whether the player allows measuring is
/// saved with their metrics.
struct Track {
    /// "LevelWin_Points Level_1 70"
    static Event<std::string>& Heard() {
        struct Listeners {
            Event<std::string> heard;
        };
        return Static<Listeners>().heard;
    }
    template <class... T>
    static void Tell(std::string what, const T&... values) {
        if (Disabled() || Heard().IsEmpty()) return;
        ((what += fmt::format(" {}", values)), ...);
        Heard().CallEach("Track", what);
    }

    static bool Enabled() { return InnerMetrics::S().MetricsOn; }
    static bool Disabled() { return !Enabled(); }
    static void Enable() { OptInOutChanged(false); }
    static void Disable() { OptInOutChanged(true); }
    static void OptInOutChanged(bool isOptedOut) { InnerMetrics::S().MetricsOn = !isOptedOut; }

    /// "SpendGems Level_Home 5 Unlock Chest"; free things aren't reported.
    static void SpendGems(const std::string& place, int amount, const std::string& thing) {
        if (amount > 0) Tell("SpendGems", place, amount, thing);
    }
    /// "Fen Flowers-3": the chain, or else the thing, and its level if players see one.
    static std::string GetDrawnObjDisplayName(const MatchObjectDefinition& kind);
    static std::string GetDrawnObjDisplayName(Ref<DrawnObject> object);
    /// A thing was added to a home. Tells developers if its kind shouldn't be counted there.
    static void ObjectCreated(const std::string& homeLevelId, Ref<DrawnObject> object, int countInLevel);
};
