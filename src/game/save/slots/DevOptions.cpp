#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/net/Http.h"
#include "engine/platform/App.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Codecs.h"
#include "platform/NativeMgr.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManager.h"
#include "save/slots/Register.h"
#include "save/slots/SlotScreen.h"
#include "save/support/Logger.h"

namespace {
struct Options {
    std::string AutoSaveDataUserID, AutoSaveDataMD;
    static Options& S() { return Static<Options>(); }
};

/// The test server's answer: its data is the text of a slot, whose save is in Base64.
struct RequestResultDTO {
    bool Success = false;
    std::string ErrCode, Data;
    static void Describe(Fields<RequestResultDTO>& fields) {
        fields.Add<&RequestResultDTO::Success>()
            .Add<&RequestResultDTO::ErrCode>()
            .Add<&RequestResultDTO::Data>();
    }
};

/// Replaces the current save with a player's, once the developer agrees.
Task<> FetchSave() {
    const Options& options = Options::S();
    HttpAnswer answer = co_await Logger::FetchAutoSave(options.AutoSaveDataUserID, options.AutoSaveDataMD);
    if (answer.error) co_return LogError("获取失败");
    auto result = FromJsonText<RequestResultDTO>(answer.body);
    if (!result) co_return LogError("错误");
    auto slot = FromJsonText<Map<std::string, std::string>>(result->Data);
    auto save = slot ? FromBase64(slot->Get("data")) : std::nullopt;
    if (save && !save->empty()) co_await ZoSaveLoad::LoadDataFromServer(*std::move(save));
}

Task<> DeleteLocalSave() {
    if (!co_await NativeMgr::Ins().ShowDialog("删除本地存档", "确定删除本地存档吗?", "确定", "取消"))
        co_return;
    co_await ZoServices::OnDeleteDataFromDevice();
    App::Quit();
}
}  // namespace

void AddSlotOptions() {
    using O = Options;
    DeveloperPanel::Add("901_自动存档", {{"ShowAutoSavePanel", "显示存档界面",
                                          [] { PopupManager::Show(Make<AutoSaveData_Definition>()); }},
                                         {"AutoSaveDataUserID", "用户ID", Field<&O::AutoSaveDataUserID>},
                                         {"AutoSaveDataMD", "文件名MD", Field<&O::AutoSaveDataMD>},
                                         {"LoadSaveData", "加载指定存档", [] { return FetchSave(); }}});
    DeveloperPanel::Add(
        "902_本地存档",
        {DeveloperOption("DeleteLocalDB", "删除本地存档", [] { return DeleteLocalSave(); }).EndsPlay()});
    DeveloperPanel::Add("转移存档",
                        {{"UploadTransformSaveData", "上传",
                          [] {
                              if (ZoSyncManager::Instance()) ZoSaveLoad::UploadTransformSaveData({});
                          }},
                         {"DownloadTransformSaveData", "下载",
                          [] {
                              if (ZoSyncManager::Instance()) ZoSaveLoad::DownloadTransformSaveData({});
                          }},
                         {"ClearTransformSaveData", "清空限制", [] { ZoSaveLoad::ForgetTransfers(); }}});
}
