#pragma once
#include <optional>
#include <string>

#include "data/TableNames.h"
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

/// The chargers of a steam event.
struct SteamPunkData {
    struct Config {
        SteamPointDefinition SteamPointDef;
        int MaxChargerCnt = 10;
    };
    /// None for an event without chargers, or whose level doesn't say what they cost.
    static std::optional<Config> ConfigOf(const ZoLiveEventResponse& event);
};
