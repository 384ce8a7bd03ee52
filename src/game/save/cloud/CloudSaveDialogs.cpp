#include "save/cloud/CloudSaveDialogs.h"

#include "core/app/ZoUtils.h"
#include "data/FCConsts.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "ui/settings/Modal_Settings.h"

namespace Texts = ScriptLocalization::Script;

namespace {
using Definition = CloudSaveMismatchPopupDefinition;
constexpr const char *k_found = FCConsts::CLOUD_FUNNEL_SCREEN__SAVE_FOUND,
                     *k_choice = FCConsts::CLOUD_FUNNEL_SCREEN__UPLOAD_CHOICE;

void Retrieve() {
    auto question = ModalGeneric2ButtonDefinition::Create(Texts::RetrieveCloudSave_Header(),
                                                          Texts::RetrieveCloudSave_Body(),
                                                          Texts::RetrieveCloudSave_ConfirmButton());
    question->ConfirmCallback = +[] {
        Modal_Settings::LoadCloudFile(+[] {
            ZoAnalyticsHelper::SendCloudSaveEvent(
                FCConsts::CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SAVE_CANCEL2, k_found);
        }).Forget();
    };
    question->CancelCallback = +[] {
        ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__RETRIEVE_REMOTE_SAVE_CANCEL,
                                              k_found);
    };
    PopupManager::Show(question, PopupAdditionMode::REPLACE);
}
}  // namespace

// ---- Two saves ----

void Modal_CloudSaves::Describe(Fields<Modal_CloudSaves>& fields) {
    using T = Modal_CloudSaves;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::m_label_dateTime>()
        .Require<&T::m_label_starProgress_cloud>()
        .Require<&T::m_label_starProgress_local>()
        .Require<&T::m_label_dragonPowerProgress_cloud>()
        .Require<&T::m_label_dragonPowerProgress_local>()
        .Require<&T::m_label_save_cloudHeader>()
        .Require<&T::m_label_save_localHeader>();
    fields.Handler<&T::KeepLocalPressed>().Handler<&T::CheckForUpdatesPressed>();
}

void Modal_CloudSaves::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto found = definition.As<Definition>();
    if (!found) return;
    const auto& [local, cloud, version] = found->Mismatch;

    DateTime date = DateTime::FromUnixSeconds(cloud.date).ToLocal();
    std::string when = Replaced(Texts::CloudSave_SaveFound_When(), "{DATE}", date.Text("dd/MM/yyyy"));
    SetText(m_label_dateTime, cloud.date ? Replaced(when, "{TIME}", date.Text("H:mm")) : "");
    auto stars = [](int count) {
        return Replaced(Texts::CloudSave_StarProgress(), "{STARCOUNT}", ToText(count));
    };
    SetText(m_label_starProgress_local, stars(local.stars));
    SetText(m_label_starProgress_cloud, stars(cloud.stars));
    auto power = [](int count) {
        return Replaced(Texts::CloudSave_DragonPowerProgress(), "{DPCOUNT}", ToText(count));
    };
    SetText(m_label_dragonPowerProgress_local, power(local.dragonPower));
    SetText(m_label_dragonPowerProgress_cloud, power(cloud.dragonPower));

    auto header = [](std::string name, const ZoSaveMetaData& save, const ZoSaveMetaData& other) {
        bool isAhead = save.stars > other.stars && save.dragonPower > other.dragonPower;
        return isAhead ? name + " " + Texts::CloudSave_SaveFound_MostProgress() : name;
    };
    SetText(m_label_save_localHeader, header(Texts::CurrentGame(), local, cloud));
    SetText(m_label_save_cloudHeader, header(Texts::CloudSave(), cloud, local));
}

void Modal_CloudSaves::KeepLocalPressed() {
    ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__KEEP_LOCAL_SAVE, k_found);
    if (auto found = m_definition.As<Definition>())
        PopupManager::Show(Make<Definition>(Definition::Type::LOCAL_CHOICE, found->Mismatch),
                           PopupAdditionMode::REPLACE);
}
void Modal_CloudSaves::CheckForUpdatesPressed() {
    ZoUtils::OpenFablecrestStorePage();
}

void Modal_CloudSaveFound::Describe(Fields<Modal_CloudSaveFound>& fields) {
    using T = Modal_CloudSaveFound;
    fields.Inherit<Modal_CloudSaves>();
    fields.Require<&T::m_subheader_normal>()
        .Require<&T::m_subheader_incompatible>()
        .Require<&T::m_cloudSaveArea_normal>()
        .Require<&T::m_cloudSaveArea_incompatible>();
    fields.Handler<&T::RetrievePressed>();
}

void Modal_CloudSaveFound::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Modal_CloudSaves::InitFromDefinition(definition);
    ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__REMOTE_SAVE_FOUND, k_found);
    auto found = definition.As<Definition>();
    if (!found) return;
    const ZoSaveMetaData& cloud = found->Mismatch.remoteMetadata;
    bool isNewer = cloud.IsFromNewerGame();
    Show(m_subheader_normal, !isNewer);
    Show(m_cloudSaveArea_normal, !isNewer);
    Show(m_subheader_incompatible, isNewer);
    SetText(m_subheader_incompatible,
            Replaced(ScriptLocalization::Dialogs::Cloud_SaveFound_SubHeader_Incompatible(), "{VER}",
                     cloud.appVersion));
    Show(m_cloudSaveArea_incompatible, isNewer);
}

void Modal_CloudSaveFound::RetrievePressed() {
    Retrieve();
}

void Modal_CloudSaveVersionIncompatible::Describe(Fields<Modal_CloudSaveVersionIncompatible>& fields) {
    using T = Modal_CloudSaveVersionIncompatible;
    fields.Inherit<Modal_CloudSaves>();
    fields.Require<&T::m_label_remoteAppVersion>().Require<&T::m_label_localAppVersion>();
}
void Modal_CloudSaveVersionIncompatible::Show(ZoCloudSaveMismatch mismatch,
                                              const Shared<ModalDialogDefinition>& asked) {
    PopupManager::ShowInPlaceOf(
        asked, Make<Definition>(Definition::Type::VERSION_INCOMPATIBLE, std::move(mismatch)));
}
void Modal_CloudSaveVersionIncompatible::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Modal_CloudSaves::InitFromDefinition(definition);
    auto found = definition.As<Definition>();
    if (!found) return;
    std::string version = Localization::Get("Misc/Settings_Version") + " ";
    SetText(m_label_remoteAppVersion, version + found->Mismatch.remoteMetadata.appVersion);
    SetText(m_label_localAppVersion, version + found->Mismatch.localMetadata.appVersion);
}

// ---- Uploading as well ----

void Modal_CloudSaveUploadChoice::Describe(Fields<Modal_CloudSaveUploadChoice>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Handler<&Modal_CloudSaveUploadChoice::UploadPressed>();
}

void Modal_CloudSaveUploadChoice::UploadPressed() {
    auto chosen = m_definition.As<Definition>();
    if (!chosen) return;
    ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__UPLOAD_LOCAL_TO_REMOTE,
                                          k_choice);
    auto question = ModalGeneric2ButtonDefinition::Create(Texts::CloudSave_Upload_UploadConfirm_Header(),
                                                          Texts::CloudSave_Upload_UploadConfirm_Body(),
                                                          Texts::CloudSave_Upload_UploadConfirm_Button());
    question->ConfirmCallback = {question.Get(),
                                 [version = chosen->Mismatch.version] { Upload(version).Forget(); }};
    question->CloseCallback = {question.Get(), [asked = question.Get()] {
                                   if (!asked->Result.value_or(false))
                                       ZoAnalyticsHelper::SendCloudSaveEvent(
                                           FCConsts::CLOUD_FUNNEL_EVENT_TYPE__UPLOAD_LOCAL_TO_REMOTE_CANCEL,
                                           k_choice);
                               }};
    PopupManager::Show(question, PopupAdditionMode::REPLACE);
}

Task<> Modal_CloudSaveUploadChoice::Upload(std::string version) {
    Shared<ModalDialogDefinition> asked = PopupManager::First();
    auto answer = co_await Modal_Settings::Upload(version);
    if (!answer) co_return;
    if (!answer->isDone) {
        LogError("Failed to save remote cloud data! Deactivating cloud saves...");
        ZoCloudSaveManager::Deactivate();
    }
    auto notice = answer->isDone
                      ? ModalGeneric1ButtonDefinition::Create(Texts::CloudSave_Upload_UploadSuccess_Header(),
                                                              Texts::CloudSave_Upload_UploadSuccess_Body())
                      : ModalGeneric1ButtonDefinition::Create(Texts::CloudSave_Upload_UploadFail_Header(),
                                                              Texts::CloudSave_Upload_UploadFail_Body());
    PopupManager::ShowInPlaceOf(asked, notice);
}
