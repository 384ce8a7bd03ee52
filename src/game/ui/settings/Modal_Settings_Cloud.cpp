// Uploading the player's save to the cloud, and downloading it.
#include "account/AuthMgr.h"
#include "ads/ReRir.h"
#include "core/app/Utils.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/cloud/CloudDBMgr.h"
#include "save/cloud/CloudSaveDialogs.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/support/Logger.h"
#include "text/ScriptLocalization.h"
#include "ui/settings/Modal_Settings.h"

namespace Texts = ScriptLocalization::Script;

namespace {
Shared<ModalDialogDefinition> Notice(std::string body) {
    auto notice = ModalGeneric1ButtonDefinition::CreatePlain(std::move(body));
    notice->CloseWithExternalTap = false;
    return notice;
}
Shared<ModalGeneric2ButtonDefinition> Question(std::string body, Callback<void()> confirmed) {
    auto question =
        ModalGeneric2ButtonDefinition::CreatePlain(std::move(body), "ModalDialogGeneric2ButtonMute");
    question->CloseWithExternalTap = false;
    question->ConfirmCallback = std::move(confirmed);
    return question;
}
std::string OrElse(const std::string& text, const char* none) {
    return text.empty() ? none : text;
}
}  // namespace

// ---- Uploads ----

void Modal_Settings::SaveAllFileWithDialogue_ByStaticFunc() {
    PopupManager::Show(Question(
        Texts::DBCSaveConfirm(), +[] { SaveAllFile().Forget(); }));
}

Task<std::optional<CloudAnswer>> Modal_Settings::Upload(std::string version) {
    if (!S().canSaveFile || ZoCloudSaveManager::Instance().isSyncing) {
        PopupManager::Show(Notice(Texts::DBCSaving()));
        co_return {};
    }
    S().canSaveFile = false;
    CloudAnswer answer = co_await ZoCloudSaveManager::Upload(version);
    S().canSaveFile = true;
    Logger::LogNetwork("云存储上传完成,结果" + OrElse(answer.message, "null"));
    co_return answer;
}

Task<> Modal_Settings::SaveAllFile() {
    Shared<ModalDialogDefinition> asked = PopupManager::First();
    auto answer = co_await Upload(ZoCloudSaveManager::Instance().KnownVersion());
    if (!answer) co_return;
    Shared<ModalDialogDefinition> news = Notice(answer->message);
    if (answer->other)
        news = Make<CloudSaveMismatchPopupDefinition>(
            CloudSaveMismatchPopupDefinition::Type::SAVE_FOUND,
            ZoCloudSaveMismatch{ZoSaveMetaData::OfPresentSave(), *answer->other, answer->version});
    PopupManager::ShowInPlaceOf(asked, news);
}

// ---- Downloads ----

void Modal_Settings::LoadCloudDBWithDialogue_ByStaticFunc() {
    Logger::LogNetwork("准备加载云存储数据");
    PopupManager::Show(Question(
        Texts::DBCLoadConfirm(), +[] { LoadCloudFile().Forget(); }));
}

Task<> Modal_Settings::LoadCloudFile(Callback<void()> declined) {
    if (!S().canLoadFile) co_return PopupManager::Show(Notice(Texts::DBCLoading()));
    Logger::LogNetwork("开始拉取云存储数据");
    Shared<ModalDialogDefinition> asked = PopupManager::First();
    S().canLoadFile = false;
    CloudAnswer answer;
    try {
        answer = co_await CloudDBMgr::getInstance().ReadSaveFile();
    } catch (...) {
        ReportCaughtError("a download from the cloud");
        answer = {.hasFailed = true, .message = Texts::Cloud_Modal_RetrieveSaveFailed_Body()};
    }
    S().canLoadFile = true;
    Logger::LogNetwork("拉取结束" + OrElse(answer.message, "空"));
    if (answer.other)
        co_return Modal_CloudSaveVersionIncompatible::Show(
            {ZoSaveMetaData::OfPresentSave(), *answer.other, answer.version}, asked);
    Shared<ModalDialogDefinition> notice = Notice(answer.message);
    Task<std::optional<bool>> isRead = notice->Answer();
    PopupManager::ShowInPlaceOf(asked, notice);
    co_await isRead;
    if (!answer.isDone) co_return;

    ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    std::string text = Utils::SaveQuestion(answer.files);
    if (answer.version == cloud.KnownVersion()) text += "\n" + Localization::Get("Cloud/Older");
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(std::move(text));
    question->CloseWithExternalTap = false;
    if (!co_await PopupManager::ShowAsync(question)) co_return declined();
    bool isLoaded = false;
    try {
        isLoaded = co_await ZoSaveLoad::LoadDataFromZoKeyValueParis(std::move(answer.files));
    } catch (...) {
        ReportCaughtError("a save from the cloud");
    }
    if (!isLoaded) co_return PopupManager::Show(Notice(Texts::Cloud_Modal_RetrieveSaveFailed_Body()));
    cloud.OnDownloaded(answer.version);
    Logger::LogNetwork("载入云存档");
}

// ---- Another account ----

void Modal_Settings::OnShowEditProfileClicked(LoginPlatformId platformId, Callback<void()> onSuccess) {
    auto answered = [=](MigrateStatus status, std::string message) {
        if (status == MigrateStatus::Success) {
            onSuccess();
            ReRir::SetUserId(AuthMgr::Instance().GetGameId());
            return PopupManager::Show(Notice(Texts::LoginSuccess()));
        }
        if (status != MigrateStatus::LoginFailed || message.empty()) return;  // the player changed their mind
        auto retry = [=] { OnShowEditProfileClicked(platformId, onSuccess); };
        auto question = Question(Texts::SaveLoginFailed() + message, {&AuthMgr::Instance(), retry});
        question->ConfirmButtonLabel = Texts::SaveRetry();
        PopupManager::Show(question);
    };
    AuthMgr::Instance().LoginForMigrate({&AuthMgr::Instance(), answered}, platformId);
}
