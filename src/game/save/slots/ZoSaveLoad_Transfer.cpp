// Moving a save to another device and back.
#include "account/AuthMgr.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/slots/IProgressPanel.h"
#include "save/slots/SlotScreen.h"
#include "save/store/AutoSaveDataMgr.h"
#include "save/store/IPersistencyService.h"
#include "save/store/SyncDataFromDB.h"
#include "save/support/Logger.h"

namespace {
constexpr const char *k_uploaded = "SaveData_TransformPath",
                     *k_downloaded = "SaveData_TransformPath_download";
}  // namespace

Task<bool> ZoSaveLoad::LoadDataFromServer(std::string data) {
    auto files = SaveDataConvert::ConvertDBFromBytes(data);
    if (!files) co_return false;
    auto question = Make<AutoSaveLoadConfirmDefinition>(SyncDataFromDB(*files).Summary());
    if (!co_await PopupManager::ShowAsync(question)) co_return false;
    if (!co_await LoadDataFromZoKeyValueParis(*files)) {
        ToastMgr::Toast(Localization::Get("Script/SystemSave_30"));
        co_return false;
    }
    Logger::LogNetwork("从网络载入新存档");
    co_return true;
}

AutoSaveDataList_DTO ZoSaveLoad::GetCurrentDataFromMeta() {
    MetaInfoSaveData save = GetMetaInfoSaveData();
    AutoSaveDataList_DTO slot{.u_time = uint64_t(save.UnixDate)};
    for (int64_t number : save.GetCurrencyAry()) slot.gamedata.Add(int(number));
    for (int64_t number : save.GetCurrencyCapAry()) slot.gamedata_cap.Add(int(number));
    return slot;
}

namespace {
IPersistencyService& Keys() {
    return ServiceLocator::Instance().GetService<IPersistencyService>();
}
void ToastTerm(const std::string& term) {
    ToastMgr::Toast(Localization::Get(term));
}
Fen_Server::Progress ReportTo(Ref<IProgressPanel> panel) {
    return {panel.As<Object>(), [panel](float share) { panel->Report(share); }};
}

Task<Outcome<std::string>> Send(Ref<IProgressPanel> panel) {
    co_await Game::SaveCurrentSceneAndPlayerData(true);  // the other device continues from here
    MetaInfoSaveData save = ZoSaveLoad::GetMetaInfoSaveData();
    ZoSyncManager::PackedSave blob = co_await ZoSyncManager::Instance()->GetBinarySaveFile();
    // The other device would mistake it for the complete save.
    if (!blob->leftOut.empty()) co_return {.error = "a file can't be packed: " + blob->leftOut[0]};
    co_return co_await Fen_Server::GetInstance().UploadSaveDataTransform(
        std::move(blob->bytes), save.GetCurrencyAry(), save.GetCurrencyCapAry(), ReportTo(panel));
}

Task<> Upload(Ref<IProgressPanel> panel) {
    auto [path, error] = co_await Send(panel);
    if (panel) panel->ProgressComplete();
    if (path) {
        LogInfo("转移存档路径:" + *path);
        Logger::LogNetwork("上传转移存档! " + *path);
        Keys().SetString(k_uploaded, *path, true);
        co_return ToastTerm("Script/SwitchingPhone_12");
    }
    Logger::LogNetwork("UploadError:" + *error);
    if (*error == "E3") ToastTerm("Script/SwitchingPhone_10");
    if (*error == "E4") ToastTerm("Script/SwitchingPhone_11");
}

/// What this player sent from here. If it was somebody else's, the server would refuse the path.
std::string UploadedPath() {
    std::string path = Keys().GetString(k_uploaded);
    return path.starts_with(AuthMgr::Instance().GetGameAccount().GetPureGameId() + "/") ? path : "";
}

/// From the tap until the player has decided, further taps do nothing.
struct Fetching {
    static bool& IsOn() {
        struct State {
            bool isOn = false;
        };
        return Static<State>().isOn;
    }
    Fetching() { IsOn() = true; }
    Fetching(const Fetching&) = delete;
    ~Fetching() { IsOn() = false; }
};

Task<> Download(Ref<IProgressPanel> panel) {
    if (Fetching::IsOn()) co_return;
    Fetching scope;
    AutoSaveDataMgr& slots = AutoSaveDataMgr::Ins();
    auto [save, error] =
        co_await slots.GetSaveData(AutoSaveDataMgr::k_transferSlot, UploadedPath(), ReportTo(panel));
    if (panel) panel->ProgressComplete();
    if (!save) {
        std::string code = error.value_or("");
        std::string text = Localization::Get(code == "E2"   ? "Script/SwitchingPhone_8"
                                             : code == "E0" ? "Script/SystemSave_31"
                                                            : "Error/Download_" + code);
        // If there is no answer, or it isn't from the game's server.
        co_return ToastMgr::Toast(text.empty() ? Localization::Get("Error/Download_timeout") : text);
    }
    if (save->fullPath.empty()) co_return;
    if (save->fullPath == Keys().GetString(k_downloaded)) co_return ToastTerm("Script/SwitchingPhone_9");
    if (!co_await ZoSaveLoad::LoadDataFromServer(std::move(save->data))) co_return;
    Keys().SetString(k_downloaded, save->fullPath, true);
    slots.SubmitDownloadTransform();
}
}  // namespace

void ZoSaveLoad::UploadTransformSaveData(Ref<IProgressPanel> progress) {
    Upload(progress).Forget();
}
void ZoSaveLoad::DownloadTransformSaveData(Ref<IProgressPanel> progress) {
    Download(progress).Forget();
}
void ZoSaveLoad::ForgetTransfers() {
    Keys().Remove(k_uploaded);
    Keys().Remove(k_downloaded);
    Keys().PersistData();
}
