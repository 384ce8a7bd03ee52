#include "core/app/ZoAppVersionTracker.h"

#include <algorithm>

#include "account/IUserService.h"
#include "core/app/ZoApp.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/text/DateTime.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_key = "sttg/coreapp/versiontrackdata";
struct Migrators {
    Map<std::string, Shared<ZoAppVersionTracker::Migrator>> byVersions;
};

template <class F>
bool Attempt(const std::string& what, F step) {
    try {
        return step();
    } catch (...) {
        LogError("the migrator's " + what + " failed: " + CurrentErrorText());
        return false;
    }
}

void Run(const std::string& from, const std::string& to) {
    auto migrator = Static<Migrators>().byVersions.Get(from + "_" + to);
    if (!migrator) return;
    std::string versions = " from " + from + " to " + to;
    Attempt("backup" + versions, [&] { return migrator->Backup(), true; });
    if (!Attempt("change" + versions, [&] { return migrator->Migrate(); }))
        Attempt("way back" + versions, [&] { return migrator->Rollback(), true; });
}
}  // namespace

void ZoAppVersionTracker::VersionChangeRecord::Describe(Fields<VersionChangeRecord>& fields) {
    using T = VersionChangeRecord;
    fields.Add("Index", &T::Index).Add("Action", &T::Action).Add("Timestamp", &T::Timestamp);
    fields.Add("FromVersion", &T::FromVersion).Add("FromBuildNumber", &T::FromBuildNumber);
    fields.Add("ToVersion", &T::ToVersion).Add("ToBuildNumber", &T::ToBuildNumber);
}

void ZoAppVersionTracker::VersionTrackData::Describe(Fields<VersionTrackData>& fields) {
    using T = VersionTrackData;
    fields.Add("VersionChangeHistory", &T::VersionChangeHistory)
        .Add("LastTrackedVersion", &T::LastTrackedVersion);
    fields.Add("LastTrackedBuildNumber", &T::LastTrackedBuildNumber).Add("CurrentIndex", &T::CurrentIndex);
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
    if (data.LastTrackedVersion == ZoApp::AppVersion()) return;
    auto last = std::ranges::find(data.VersionChangeHistory, data.CurrentIndex, &VersionChangeRecord::Index);
    VersionChangeRecord change;
    change.Index = data.CurrentIndex + 1;
    if (last != data.VersionChangeHistory.end()) {
        change.FromVersion = last->ToVersion;
        change.FromBuildNumber = last->ToBuildNumber;
    }
    bool isFirst = data.VersionChangeHistory.empty();
    if (isFirst && ServiceLocator::Instance().GetService<IUserService>().IsFirstInstall())
        change.Action = EnumAction::INSTALL;
    change.Timestamp = std::to_string(DateTime::UtcNow().ToUnixSeconds());
    change.ToVersion = data.LastTrackedVersion = ZoApp::AppVersion();
    change.ToBuildNumber = data.LastTrackedBuildNumber = ZoApp::AppBuildNumber();
    data.CurrentIndex = change.Index;
    data.VersionChangeHistory.push_back(change);
    ServiceLocator::Instance().GetService<IPersistencyService>().SetString(k_key, ToJson(data).Text(), true);
    if (change.Action == EnumAction::UPDATE) Run(change.FromVersion, change.ToVersion);
}
