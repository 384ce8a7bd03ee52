#include "save/store/AutoSaveDataMgr.h"

#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/platform/App.h"
#include "foundation/ITimerService.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/RequestManager.h"

namespace {
/// By the server's clock: the player can set the device's.
int64_t SavedAt(const MetaInfoSaveData& meta) {
    auto* clock = ServiceLocator::Instance().TryGetService<ITimerService>();
    return meta.UnixDate + (clock ? int64_t(clock->RemoteLocalTimeDelta()) : 0);
}
}  // namespace

Task<bool> AutoSaveDataMgr::Upload(MetaInfoSaveData meta) {
    int64_t savedAt = SavedAt(meta);
    bool isTooEarly = savedAt < nextTime && savedAt >= m_askedAt;  // otherwise the clock was set back
    if (uploading || isTooEarly || RequestManager::Instance().Token.empty()) co_return false;
    UnfinishedWork lastUpload("sending the save");  // the game may be about to end
    uploading = true;
    bool isSent = false;
    try {
        isSent = co_await Send(savedAt);
    } catch (...) {
        LogError(CurrentErrorText());
    }
    uploading = false;
    co_return isSent;
}

Task<bool> AutoSaveDataMgr::Send(int64_t savedAt) {
    std::string session = RequestManager::Instance().Token;
    m_askedAt = savedAt;
    UploadCheckResult check = co_await Fen_Server::GetInstance().CheckAutoSave();
    nextTime = check.time;
    if (!check.ok || savedAt < check.time || !ZoSyncManager::Instance()) co_return false;
    MetaInfoSaveData meta = ZoSaveLoad::GetMetaInfoSaveData();  // the player has played on since then
    ZoSyncManager::PackedSave blob = co_await ZoSyncManager::Instance()->GetBinarySaveFile();
    // The server's copy may have files that this one lacks.
    if (!blob->IsWhole()) co_return false;
    // By now the player may have deleted their data, or somebody else may have signed in.
    if (ZoSyncManager::IsSavingOver() || session != RequestManager::Instance().Token) co_return false;
    bool isSent = co_await Fen_Server::GetInstance().UploadSavedata(
        std::move(blob->bytes), meta.GetCurrencyAry(), meta.GetCurrencyCapAry());
    if (isSent && nextTime < savedAt) nextTime += 10;
    co_return isSent;
}

Task<Outcome<List<AutoSaveDataList_DTO>, ErrorMessage>> AutoSaveDataMgr::GetSaveDataDtos() {
    return Fen_Server::GetInstance().FetchSavedata();
}
Task<Outcome<SaveData_DTO>> AutoSaveDataMgr::GetSaveData(int slot, std::string path,
                                                         Fen_Server::Progress progress) {
    return Fen_Server::GetInstance().DownloadSavedata(slot, std::move(path), std::move(progress));
}

Task<bool> AutoSaveDataMgr::DeleteUserSaveData() {
    // An upload that is under way, or starts now, would arrive after the deletion.
    while (uploading) co_await NextFrame();
    uploading = true;
    bool isDeleted = co_await Fen_Server::GetInstance().DeleteServerSaveData();
    uploading = false;
    co_return isDeleted;
}
