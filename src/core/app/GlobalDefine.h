#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"

/// What is fixed for a build: its version code, and places and switches that no table holds.
struct GlobalDefine {
    int hardVersionCode = 0;  // what the server, assets and saves know the build by
    int buildTime = 0;
    std::string channelVersion;

    Vector3 ZoziShipPosition{58.55f, 17.74f, 0};
    Vector3 OrbMachinePosition{47.04f, 20.29f, 0};
    Vector3 EggStoragePosition{55.28f, 17.96f, 0};
    bool AutoAddMapNumber = false;
    std::string DoubleTipsLevelName = "Level_Start_4";
    std::string MatchObjectMaterial;

    bool enabled = false;  // whether live events are loaded from the store
    bool initalEventEnabeld = true;
    int64_t initalEventDuration = 172800;  // seconds
    uint64_t firestoreInterval = 3600;     // seconds between cloud saves

    static void Describe(Fields<GlobalDefine>& fields) {
        fields.Add("hardVersionCode", &GlobalDefine::hardVersionCode)
            .Add("buildTime", &GlobalDefine::buildTime)
            .Add("channelVersion", &GlobalDefine::channelVersion)
            .Add("ZoziShipPosition", &GlobalDefine::ZoziShipPosition)
            .Add("OrbMachinePosition", &GlobalDefine::OrbMachinePosition)
            .Add("EggStoragePosition", &GlobalDefine::EggStoragePosition)
            .Add("AutoAddMapNumber", &GlobalDefine::AutoAddMapNumber)
            .Add("DoubleTipsLevelName", &GlobalDefine::DoubleTipsLevelName)
            .Add("MatchObjectMaterial", &GlobalDefine::MatchObjectMaterial)
            .Add("enabled", &GlobalDefine::enabled)
            .Add("initalEventEnabeld", &GlobalDefine::initalEventEnabeld)
            .Add("initalEventDuration", &GlobalDefine::initalEventDuration)
            .Add("firestoreInterval", &GlobalDefine::firestoreInterval);
    }
    /// Read once; throws when the game was packed without it.
    static const GlobalDefine& Get();
};
