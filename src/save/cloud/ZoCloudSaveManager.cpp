#include "save/cloud/ZoCloudSaveManager.h"

#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "foundation/ITimerService.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "services/ZoAnalyticsHelper.h"

namespace {
constexpr const char *k_isActive = "is_cloud_sync_enabled", *k_known = "cloud_save_version";
}

bool ZoCloudSaveManager::isActive() {
    // The switch is the device's, where others may have used the cloud.
    bool isHis = Instance().cloudDBWriteTime || Instance().cloudDBReadTime;
    return isHis && ZoServices::GetDB().GetBool(k_isActive);
}
void ZoCloudSaveManager::Deactivate() {
    ZoServices::GetDB().SetBool(k_isActive, false, true);
    LogInfo("[CloudSave] Deactivated cloud save");
    ZoAnalyticsHelper::SendCloudSaveEvent("deactivate", ZoAnalyticsHelper::GetCurrentScreenId());
}

std::string ZoCloudSaveManager::Stamps() const {
    return "/" + std::to_string(cloudDBReadTime) + "/" + std::to_string(cloudDBWriteTime);
}
std::string ZoCloudSaveManager::KnownVersion() const {
    std::string known = ZoServices::GetDB().GetString(k_known), stamps = Stamps();
    return known.ends_with(stamps) ? known.substr(0, known.size() - stamps.size()) : "";
}

void ZoCloudSaveManager::Note(const std::string& version, uint64_t& time) {
    // Never the same again, whatever the clock says.
    time = std::max(time + 1, uint64_t(ZoServices::GetTimerService().UtcNowStamp()));
    ZoServices::GetDB().SetBool(k_isActive, true);
    ZoServices::GetDB().SetString(k_known, version + Stamps(), true);
    ZoSaveLoad::SavePlayerData();
}
