#pragma once
#include <optional>
#include <string>
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"

struct ZoLiveEventResponse;

/// What one charge costs and brings: a row of the table "DataSteamPoint".
struct SteamPointDefinition {
    int ID = 0;
    TemplateName Prefab;
    int SteamPoint = 0, EggPoint = 0, OrbPoint = 0;
    int Cost = 0;  // in points of the event

    static void RegisterTable();
    static void LoadSteamPointDefinition();
    static void Describe(Fields<SteamPointDefinition>& fields);
};

/// A steam event's chargers.
struct SteamPunkData {
    ENUM_IN_CLASS(RouterEnum, ORB = 1, EGG_STORAGE, STEAM)
    /// A choice of what to fill up besides steam. Chargers don't offer any yet.
    struct Router {
        int Cost = 0, SteamPoint = 0;
        RouterEnum TargetEnum = RouterEnum::ORB;
        int TargetPoint = 0;
        static void Describe(Fields<Router>& fields);
    };
    struct Config {
        SteamPointDefinition SteamPointDef;
        int MaxChargerCnt = 10;
        std::vector<Router> Routers;
    };
    /// None for an event without chargers, or whose level doesn't define their price.
    static std::optional<Config> ConfigOf(const ZoLiveEventResponse& event);
};
