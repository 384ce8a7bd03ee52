#pragma once
#include <string>
#include <vector>

#include "data/FablecrestAppConfig.h"
#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"

/// Boxes on the board's plane, each turned by degrees against the clock.
struct OrbMachineMergeAreas {
    struct OrbMachineMergeArea {
        Vector3 Center;
        Vector2 Size;
        float RotationAngle = 0;
        static void Describe(Fields<OrbMachineMergeArea>& fields) {
            fields.Add("Center", &OrbMachineMergeArea::Center)
                .Add("Size", &OrbMachineMergeArea::Size)
                .Add("RotationAngle", &OrbMachineMergeArea::RotationAngle);
        }
    };
    std::vector<OrbMachineMergeArea> Areas;
    static void Describe(Fields<OrbMachineMergeAreas>& fields) {
        fields.Add("Areas", &OrbMachineMergeAreas::Areas);
    }
};

/// What is fixed for a build: its version code, and places and switches that no table holds.
struct GlobalDefine {
    int hardVersionCode = 0;  // what the server, assets and saves know the build by
    int buildTime = 0;
    std::string channelVersion;

    Vector3 ZoziShipPosition{58.55f, 17.74f, 0};
    Vector3 OrbMachinePosition{47.04f, 20.29f, 0};
    Vector3 EggStoragePosition{55.28f, 17.96f, 0};
    OrbMachineMergeAreas OrbMachineAreas, OrbMachineAreas_Merge;  // where orbs are picked up, and merged
    struct PremiumLand {
        int number = 0, discount = 0;  // as its description names it; percent
        std::string picture;
        static void Describe(Fields<PremiumLand>& fields) {
            fields.Add("number", &PremiumLand::number).Add("discount", &PremiumLand::discount);
            fields.Add("picture", &PremiumLand::picture);
        }
    };
    std::vector<PremiumLand> LandInfo;
    bool AutoAddMapNumber = false;
    std::string DoubleTipsLevelName = "Level_Start_4";
    std::string MatchObjectMaterial;
    FablecrestAppConfig::ZoEggBankVariant EggBank;  // for players whom no test has changed it for

    bool enabled = false;  // whether live events are loaded from the store
    bool initalEventEnabeld = true;
    int64_t initalEventDuration = 172800;  // seconds
    std::vector<std::string> validEventLevel;
    uint64_t firestoreInterval = 3600;  // seconds between cloud saves

    static void Describe(Fields<GlobalDefine>& fields) {
        fields.Add("hardVersionCode", &GlobalDefine::hardVersionCode)
            .Add("buildTime", &GlobalDefine::buildTime)
            .Add("channelVersion", &GlobalDefine::channelVersion)
            .Add("ZoziShipPosition", &GlobalDefine::ZoziShipPosition)
            .Add("OrbMachinePosition", &GlobalDefine::OrbMachinePosition)
            .Add("EggStoragePosition", &GlobalDefine::EggStoragePosition)
            .Add("OrbMachineAreas", &GlobalDefine::OrbMachineAreas)
            .Add("OrbMachineAreas_Merge", &GlobalDefine::OrbMachineAreas_Merge)
            .Add("LandInfo", &GlobalDefine::LandInfo)
            .Add("AutoAddMapNumber", &GlobalDefine::AutoAddMapNumber)
            .Add("DoubleTipsLevelName", &GlobalDefine::DoubleTipsLevelName)
            .Add("MatchObjectMaterial", &GlobalDefine::MatchObjectMaterial)
            .Add("EggBank", &GlobalDefine::EggBank)
            .Add("enabled", &GlobalDefine::enabled)
            .Add("initalEventEnabeld", &GlobalDefine::initalEventEnabeld)
            .Add("initalEventDuration", &GlobalDefine::initalEventDuration)
            .Add("validEventLevel", &GlobalDefine::validEventLevel)
            .Add("firestoreInterval", &GlobalDefine::firestoreInterval);
    }
    /// Read once; throws when the game was packed without it.
    static const GlobalDefine& Get();
};
