#include "save/cloud/ZoCloudSaveManager.h"

#include <algorithm>

#include "account/AuthMgr.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/Log.h"
#include "engine/files/Preferences.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Codecs.h"
#include "foundation/ITimerService.h"
#include "level/PlayedEvents.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/cloud/CloudDBMgr.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelCompanionRecords.h"
#include "save/store/IPersistencyService.h"
#include "save/support/Logger.h"
#include "text/ScriptLocalization.h"

namespace {
constexpr const char *k_isActive = "is_cloud_sync_enabled", *k_known = "cloud_save_version",
                     *k_pending = "pending_data";
}

ZoCloudSaveManager::ZoCloudSaveManager() {
    std::string text = Preferences::GetText(k_pending);
    if (text.empty()) return;
    SaveData_Cloud saved;
    try {
        auto tree = ZoSyncObject::ReadFromJson(text);
        if (tree) records::Import(saved, *tree);
    } catch (const FormatError& error) {
        LogError(std::string("the queue for the cloud can't be read: ") + error.what());
    }
    m_pending = saved.PendingFiles;
}

bool ZoCloudSaveManager::isActive() {
    // The switch belongs to the device, on which other players may have used the cloud.
    bool isHis = Instance().cloudDBWriteTime || Instance().cloudDBReadTime;
    return isHis && ZoServices::GetDB().GetBool(k_isActive);
}
void ZoCloudSaveManager::Deactivate() {
    ZoServices::GetDB().SetBool(k_isActive, false, true);
    Instance().lastSync.reset();  // it is no longer needed
    LogInfo("[CloudSave] Deactivated cloud save");
    ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__CLOUD_DEACTIVATE,
                                          ZoAnalyticsHelper::GetCurrentScreenId());
}

std::string ZoCloudSaveManager::Stamps() const {
    return "/" + std::to_string(cloudDBReadTime) + "/" + std::to_string(cloudDBWriteTime);
}
std::string ZoCloudSaveManager::KnownVersion() const {
    std::string known = ZoServices::GetDB().GetString(k_known), stamps = Stamps();
    return known.ends_with(stamps) ? known.substr(0, known.size() - stamps.size()) : "";
}

void ZoCloudSaveManager::Note(const std::string& version, uint64_t& time) {
    // Never the same value twice, whatever the clock says.
    time = std::max(time + 1, uint64_t(ZoServices::Now()));
    ZoServices::GetDB().SetBool(k_isActive, true);
    ZoServices::GetDB().SetString(k_known, version + Stamps(), true);
    ZoSaveLoad::SavePlayerData();
}

Task<CloudAnswer> ZoCloudSaveManager::Upload(std::string version) {
    Instance().isSyncing = true;
    std::vector<std::string> sent;
    CloudAnswer answer;
    try {
        co_await Game::SaveCurrentSceneAndPlayerData(true);
        Logger::LogNetwork("删除过期的活动地图,准备上传数据");
        co_await PlayedEvents::RemoveUnusedEventMapData();
        sent = std::exchange(Instance().m_pending, {});  // files may change again during the upload
        answer = co_await CloudDBMgr::getInstance().SaveAll(version);
        if (answer.isDone) Instance().OnUploaded(answer.version);
    } catch (...) {
        ReportCaughtError("an upload to the cloud");
        answer = {.hasFailed = true,
                  .message = ScriptLocalization::Script::CloudSave_Upload_UploadFail_Body()};
    }
    if (answer.isDone) sent.clear();
    ZoCloudSaveManager& cloud = Instance();
    cloud.SetPending(sent);
    cloud.isSyncing = false;
    cloud.lastSync = {ZoServices::GetTimerService().UtcNow(), answer.hasFailed};
    co_return answer;
}

// ---- Pending files ----

bool ZoCloudSaveManager::isReady() {
    return AuthMgr::Instance().IsLogin();
}
void ZoCloudSaveManager::SetPending(const std::vector<std::string>& fileIds) {
    for (const std::string& fileId : fileIds)
        if (std::ranges::count(m_pending, fileId) == 0) m_pending.push_back(fileId);
    PersistPending();
}
void ZoCloudSaveManager::ClearPending(const std::vector<std::string>& fileIds) {
    std::erase_if(m_pending, [&](const std::string& id) { return std::ranges::count(fileIds, id) > 0; });
    PersistPending();
}
void ZoCloudSaveManager::ClearPendingAll() {
    m_pending.clear();
    PersistPending();
}
void ZoCloudSaveManager::PersistPending() const {
    std::string text;
    if (HasPending()) text = records::Export(SaveData_Cloud{isActive(), m_pending}).WriteToJson();
    if (Preferences::GetText(k_pending) == text) return;
    text.empty() ? Preferences::Delete(k_pending) : Preferences::SetText(k_pending, text);
    Preferences::SaveSoon();
}
void ZoCloudSaveManager::OnPause() {
    PersistPending();
    if (isActive() && isSyncing) lastSync = {lastSync ? lastSync->time : DateTime(), true};
}

// ---- The older cloud ----

namespace {
/// Throws if the text is damaged.
void ReadMigrated(const std::string& fileId, const std::string& text,
                  ZoCloudSaveManager::CloudSaveSplitData& split) {
    std::optional<std::string> bytes = FromBase64(text);
    if (!bytes) throw FormatError("it isn't Base64");
    if (ZoSaveLoad::IsGZipped(*bytes)) {
        std::optional<std::string> json = Gunzip(*bytes);
        auto tree = json ? ZoSyncObject::ReadFromJson(*json) : std::nullopt;
        if (!tree) throw FormatError("it contains no tree");
        split.dataSyncObject.Set(fileId, *std::move(tree));
    } else if (ZoSaveLoad::IsBinary(fileId)) {
        split.dataBinary.Set(fileId, *std::move(bytes));
    } else {
        split.dataSyncObject.Set(fileId, SaveFileKind::Of(fileId).toTree(*bytes));
    }
}
}  // namespace

std::optional<ZoCloudSaveManager::CloudSaveSplitData> ZoCloudSaveManager::SplitMigratedData(
    const Map<std::string, std::string>& files) {
    CloudSaveSplitData split;
    for (const auto& [fileId, text] : files) {
        if (text.empty() || SaveFileKind::IsObsolete(fileId)) continue;
        try {
            ReadMigrated(fileId, text, split);
        } catch (const std::exception&) {
            std::string problem = "Couldn't deserialize " + fileId;
            LogError(problem + ": " + CurrentErrorText());
            CrashReports::Custom("InvalidCloudDataFormat", problem, StackText());
            return {};
        }
    }
    return split;
}
