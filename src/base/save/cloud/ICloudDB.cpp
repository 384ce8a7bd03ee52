#include "save/cloud/ICloudDB.h"

#include "core/app/ZoApp.h"
#include "core/app/ZoUtils.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/ITimerService.h"
#include "save/engine/ZoSaveLoad.h"

namespace {
constexpr int k_leastFiles = 2, k_leastPower = 5;

/// Empty if the save is worth uploading. A camp that has just begun would replace another device's.
std::string RefusalOf(const ZoMutableSnapshot& state, int dragonPower) {
    int count = state.GetFileDataBin().Count();
    for (const auto& file : state.GetFileData()) count += !file.value.IsEmpty();
    if (count < k_leastFiles) return Localization::Get("Cloud/TooFewFiles");
    if (state.GetFile(ZoSaveLoad::HOME_STATS).IsEmpty()) return Localization::Get("Cloud/NoCamp");
    return dragonPower < k_leastPower ? Localization::Get("Cloud/TooWeak") : "";
}
}  // namespace

ZoSaveMetaData ZoSaveMetaData::OfPresentSave() {
    MetaInfoSaveData summary = ZoSaveLoad::GetMetaInfoSaveData();
    return {.date = ZoServices::Now(),
            .stars = summary.Stars,
            .dragonPower = summary.DragonPower,
            .appVersion = ZoApp::AppVersion()};
}
bool ZoSaveMetaData::IsFromNewerGame() const {
    try {
        return ZoUtils::CompareAppVersions("", appVersion) < 0;
    } catch (const FormatError&) {
        return false;  // whether it can be read turns out later
    }
}

std::string ZoSaveMetaData::ToString() const {
    return Format("[ZoSaveMetaData: date={0}, stars={1}, dragonPower={2}, appVersion={3}]",
                  DateTime::FromUnixSeconds(date).Text(), stars, dragonPower, appVersion);
}

DateTime ICloudDB::requestNetworkTime() {
    return ZoServices::GetTimerService().UtcNow();
}

Task<ICloudDB::Packed> ICloudDB::PackPresentSave() {
    Packed save{.summary = ZoSaveMetaData::OfPresentSave()};
    save.refusal = RefusalOf(ZoSyncManager::Instance()->GetSnapshot(), save.summary.dragonPower);
    if (!save.refusal.empty()) co_return save;
    // In a statement of its own, so that the worker frees the old state instead of a frame.
    Task<ZoSyncManager::PackedSave> packing = ZoSyncManager::Instance()->GetBinarySaveFile();
    save.blob = std::move(*co_await packing);
    co_return save;
}

CloudAnswer ICloudDB::Received(const std::string& bytes, std::string version) {
    LogInfo("收到存档");
    auto files = ZoSyncManager::DecodeBinary2SyncObjects(bytes);
    if (!files || files->empty())
        return {.hasFailed = true, .message = "server error:" + Localization::Get("Cloud/Damaged")};
    return {.isDone = true,
            .message = Localization::Get("Script/DBCLoadSucc"),
            .version = std::move(version),
            .files = *std::move(files)};
}
