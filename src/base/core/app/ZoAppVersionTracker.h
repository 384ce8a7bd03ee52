#pragma once
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/core/Shared.h"

struct ZoAppVersionConsts {
    /// The key-value store's entry for the newest version that players have.
    static constexpr const char* LOCAL_DB_LIVE_APP_VERSION = "liveAppVersion";
    static constexpr bool FORCE_UPDATE = false;
};

/// Remembers which versions of the game this device has run, and lets migrators convert stored data from
/// one version to the next.
class ZoAppVersionTracker {
public:
    ENUM_IN_CLASS(EnumAction, INSTALL, UPDATE)
    struct VersionChangeRecord {
        int Index = 0;
        EnumAction Action = EnumAction::UPDATE;
        std::string Timestamp;  // unix seconds
        std::string FromVersion = "0.0.0";
        int FromBuildNumber = 0;
        std::string ToVersion;
        int ToBuildNumber = 0;
        static void Describe(Fields<VersionChangeRecord>& fields);
    };
    struct VersionTrackData {
        std::vector<VersionChangeRecord> VersionChangeHistory;
        std::string LastTrackedVersion;
        int LastTrackedBuildNumber = 0, CurrentIndex = 0;
        static void Describe(Fields<VersionTrackData>& fields);
    };
    /// Migrates from one version to another. Exceptions are logged, and the change that threw is rolled back.
    class Migrator : public Object {
    public:
        virtual void Backup() {}
        virtual void Migrate() = 0;
        virtual void Rollback() {}
        virtual void Destroy() {}
    };

    static void AddMigrator(const std::string& from, const std::string& to, Shared<Migrator> migrator);
    /// Records the version if it is new, and runs its migrator.
    static void Track();
    static VersionTrackData TrackData();
};
