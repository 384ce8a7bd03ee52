#pragma once
#include <string>
#include <vector>

#include "core/app/FablecrestAppConfig.h"
#include "data/TableNames.h"
#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"

/// Boxes on the board's plane, each rotated counterclockwise by degrees.
struct OrbMachineMergeAreas {
    struct OrbMachineMergeArea {
        Vector3 Center;
        Vector2 Size;
        float RotationAngle = 0;
        static void Describe(Fields<OrbMachineMergeArea>& fields) {
            fields.Add<&OrbMachineMergeArea::Center>()
                .Add<&OrbMachineMergeArea::Size>()
                .Add<&OrbMachineMergeArea::RotationAngle>();
        }
    };
    std::vector<OrbMachineMergeArea> Areas;
    static void Describe(Fields<OrbMachineMergeAreas>& fields) { fields.Add<&OrbMachineMergeAreas::Areas>(); }
};

/// Constants of a build: its version code, and places and switches that aren't in any table.
struct GlobalDefine {
    int hardVersionCode = 0;  // identifies the build to the server, assets and saves
    int buildTime = 0;
    std::string channelVersion, gitCommitId, icon;

    Vector3 ZoziShipPosition{58.55f, 17.74f, 0};
    Vector3 OrbMachinePosition{47.04f, 20.29f, 0};
    Vector3 EggStoragePosition{55.28f, 17.96f, 0};
    OrbMachineMergeAreas OrbMachineAreas, OrbMachineAreas_Merge;  // where orbs are picked up, and merged
    struct PremiumLand {
        int number = 0, discount = 0;  // the number in its description; percent
        SpriteName picture;
        static void Describe(Fields<PremiumLand>& fields);
    };
    std::vector<PremiumLand> LandInfo;
    bool AutoAddMapNumber = false;
    LevelName DoubleTipsLevelName = "Level_Start_4";
    std::string MatchObjectMaterial;                // for the things shown in bubbles
    FablecrestAppConfig::ZoEggBankVariant EggBank;  // unless a test group has other values

    bool enabled = false;  // whether live events are loaded from the store
    bool initalEventEnabeld = true;
    static constexpr int64_t k_eventDuration = 172800;  // seconds
    int64_t initalEventDuration = k_eventDuration;
    void ResetEventDuration() { initalEventDuration = k_eventDuration; }
    // For builds that ship their own events, or films between scenes. Not read yet.
    std::string eventFileName;
    bool activityDev = false, LoadLocalEvent = false, insertAdsIndicator = false;
    std::vector<std::string> validEventLevel;
    uint64_t firestoreInterval = 3600;  // seconds between cloud saves

    static void Describe(Fields<GlobalDefine>& fields);
    /// Read once; throws if the game was packed without it.
    static const GlobalDefine& Get();
};
