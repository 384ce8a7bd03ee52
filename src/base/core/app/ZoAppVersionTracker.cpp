#include "core/app/ZoAppVersionTracker.h"

#include <algorithm>

#include "account/IUserService.h"
#include "core/app/ZoApp.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/text/DateTime.h"
#include "foundation/logging/ZoLogger.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_key = "sttg/coreapp/versiontrackdata";
struct Migrators {
    Map<std::string, Shared<ZoAppVersionTracker::Migrator>> byVersions;
};

LogWriter Logger() {
    return ZoLogger::GetLogWriter("ZoAppVersionTracker");
}

std::string VersionText(const std::string& version, int build) {
    return version + "(" + std::to_string(build) + ")";
}

/// The migration from one version to the next, with its log.
class Migration {
public:
    Migration(ZoAppVersionTracker::Migrator& migrator, std::string from, std::string to)
        : m_migrator(migrator),
          m_key(from + "_" + to),
          m_versions(from + "\" to \"" + to + "\" [" + Demangled(typeid(migrator).name()) + "]") {}

    void Run() {
        Attempt("BACKUP", "backup", [&] { m_migrator.Backup(); });
        if (!Attempt("MIGRATE", "MIGRATE", [&] { m_migrator.Migrate(); }))
            Attempt("ROLLBACK", "ROLLBACK", [&] { m_migrator.Rollback(); });
        Logger().Info("Execution completed for migrator from \"" + m_versions);
        Attempt("DESTROY", "DESTROY", [&] { m_migrator.Destroy(); });
    }

private:
    /// False after an exception.
    template <class F>
    bool Attempt(const std::string& step, const std::string& name, F action) {
        Logger().Info("Running " + step + " operation for migrator from \"" + m_versions);
        try {
            action();
            return true;
        } catch (...) {
            LogError("An exception occured during migrator " + name + " execution with key " + m_key +
                     "\"!!! [" + Demangled(typeid(m_migrator).name()) +
                     "]\n\tException: " + CurrentErrorText());
            return false;
        }
    }

    ZoAppVersionTracker::Migrator& m_migrator;
    std::string m_key, m_versions;
};

void Run(const std::string& from, const std::string& to) {
    if (from.empty() || to.empty()) return;
    std::string versions = from + "\" to \"" + to;
    Logger().Info("Trying to run migrator from \"" + versions);
    if (auto migrator = Static<Migrators>().byVersions.Get(from + "_" + to))
        Migration(*migrator, from, to).Run();
    else
        Logger().Info("Cannot find migrator from \"" + versions + ", so skipping it.");
}
}  // namespace

void ZoAppVersionTracker::VersionChangeRecord::Describe(Fields<VersionChangeRecord>& fields) {
    using T = VersionChangeRecord;
    fields.Add<&T::Index>().Add<&T::Action>().Add<&T::Timestamp>();
    fields.Add<&T::FromVersion>().Add<&T::FromBuildNumber>();
    fields.Add<&T::ToVersion>().Add<&T::ToBuildNumber>();
}

void ZoAppVersionTracker::VersionTrackData::Describe(Fields<VersionTrackData>& fields) {
    using T = VersionTrackData;
    fields.Add<&T::VersionChangeHistory>().Add<&T::LastTrackedVersion>();
    fields.Add<&T::LastTrackedBuildNumber>().Add<&T::CurrentIndex>();
}

void ZoAppVersionTracker::AddMigrator(const std::string& from, const std::string& to,
                                      Shared<Migrator> migrator) {
    Static<Migrators>().byVersions.Set(from + "_" + to, std::move(migrator));
}

ZoAppVersionTracker::VersionTrackData ZoAppVersionTracker::TrackData() {
    std::string text = ServiceLocator::Instance().GetService<IPersistencyService>().GetString(k_key);
    return FromJsonText<VersionTrackData>(text).value_or(VersionTrackData());
}

void ZoAppVersionTracker::Track() {
    VersionTrackData data = TrackData();
    if (data.LastTrackedVersion == ZoApp::AppVersion())
        return Logger().Info("Version change is not detected, skipping tracking action [lastTracked:" +
                             VersionText(data.LastTrackedVersion, data.LastTrackedBuildNumber) +
                             "| current:" + VersionText(ZoApp::AppVersion(), ZoApp::AppBuildNumber()) + "]");
    auto last = std::ranges::find(data.VersionChangeHistory, data.CurrentIndex, &VersionChangeRecord::Index);
    VersionChangeRecord change;
    change.Index = data.CurrentIndex + 1;
    if (last != data.VersionChangeHistory.end()) {
        change.FromVersion = last->ToVersion;
        change.FromBuildNumber = last->ToBuildNumber;
    }
    bool isFirst = data.VersionChangeHistory.empty();
    if (isFirst) Logger().Info("No tracking data found, creating a new one.");
    if (isFirst && ServiceLocator::Instance().GetService<IUserService>().IsFirstInstall())
        change.Action = EnumAction::INSTALL;
    change.Timestamp = std::to_string(DateTime::UtcNow().ToUnixSeconds());
    change.ToVersion = data.LastTrackedVersion = ZoApp::AppVersion();
    change.ToBuildNumber = data.LastTrackedBuildNumber = ZoApp::AppBuildNumber();
    data.CurrentIndex = change.Index;
    data.VersionChangeHistory.push_back(change);
    ServiceLocator::Instance().GetService<IPersistencyService>().SetString(k_key, ToJson(data).Text(), true);
    Logger().Info("Version change tracked: " + ToJson(change).Text());
    if (change.Action == EnumAction::UPDATE) Run(change.FromVersion, change.ToVersion);
}
