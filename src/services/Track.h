#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "services/InnerMetrics.h"

class DrawnObject;
class MatchObjectDefinition;

/// The player's say in whether his play is measured, and how reports name things. It is saved with his
/// metrics.
struct Track {
    static bool Enabled() { return InnerMetrics::S().MetricsOn; }
    static bool Disabled() { return !Enabled(); }
    static void Enable() { OptInOutChanged(false); }
    static void Disable() { OptInOutChanged(true); }
    static void OptInOutChanged(bool isOptedOut) { InnerMetrics::S().MetricsOn = !isOptedOut; }

    /// "Fen Flowers-3": the chain, or else the thing, and its level where players see one.
    static std::string GetDrawnObjDisplayName(const MatchObjectDefinition& kind);
    static std::string GetDrawnObjDisplayName(Ref<DrawnObject> object);
    /// A thing came into a home. Tells developers of one whose kind isn't to be counted there.
    static void ObjectCreated(const std::string& homeLevelId, Ref<DrawnObject> object, int countInLevel);
};
