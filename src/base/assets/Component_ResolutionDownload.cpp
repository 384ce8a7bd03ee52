#include "assets/Component_ResolutionDownload.h"

#include "assets/BundleDownloaderQueue.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "popups/Component_NGUI_UITransition.h"

using Status = ResolutionDownloadDefinition::Status;

namespace {
IBundleMgr& Bundles() {
    return ServiceLocator::Instance().GetService<IBundleMgr>();
}
IResolutionService& Resolutions() {
    return ServiceLocator::Instance().GetService<IResolutionService>();
}
}  // namespace

void Component_ResolutionDownload::Describe(Fields<Component_ResolutionDownload>& fields) {
    using T = Component_ResolutionDownload;
    fields.Require<&T::DownloadingGo>().Require<&T::AskingGo>();
    fields.Require<&T::AskingLabel>().Require<&T::LoadingPack>();
    fields.Require<&T::LoadingProgress>().Require<&T::LoadingFailed>().Require<&T::LoadingComplete>();
    fields.Add<&T::LoadingBar>();
    fields.Require<&T::LoadingBtns>().Require<&T::FailedBtns>().Require<&T::WifiBtns>();
    fields.Handler<&T::ClickConfirmDownload>().Handler<&T::Retry>();
    fields.Handler<&T::AllowWifi>().Handler<&T::Close>();
}

void Component_ResolutionDownload::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    auto download = definition.As<ResolutionDownloadDefinition>();
    m_pack = download->Name;
    m_resolution = Resolutions().GetResolutionEnumFromPackName(m_pack);
    ChangeStatue(download->DownloadStatus);
}

void Component_ResolutionDownload::ChangeStatue(Status status) {
    Show(AskingGo, status == Status::Asking);
    Show(DownloadingGo, status != Status::Asking);
    SetText(LoadingPack, Format(Localization::Get("Script/ResourcePackDownload_1"),
                                IResolutionService::QueryResolutionName(m_resolution)));
    if (status == Status::Asking) ShowSize().Forget();
}

Task<> Component_ResolutionDownload::ShowSize() {
    std::string question = Localization::Get("Script/ResourcePackDownload_5"),
                name = IResolutionService::QueryResolutionName(m_resolution);
    SetText(AskingLabel, Format(question, name, Localization::Get("Script/ResourcePackDownload_6")));
    float megabytes = co_await Bundles().QueryBundleSize(m_pack);
    SetText(AskingLabel, Format(question, name, Format("{0:F2}", megabytes)));
}

void Component_ResolutionDownload::Update() {
    if (!DownloadingGo->IsActiveSelf()) return;
    BundleLoadState state = Bundles().QueryBundleLoadStatus(m_pack);
    bool isFailed = state == BundleLoadState::Failed, isWaiting = state == BundleLoadState::WaitingWifi;
    Show(LoadingComplete, state == BundleLoadState::Success);
    Show(LoadingProgress, state != BundleLoadState::Success);
    Show(LoadingFailed, isFailed || isWaiting);
    Show(LoadingBtns, !isFailed && !isWaiting);
    Show(FailedBtns, isFailed);
    Show(WifiBtns, isWaiting);
    float progress = Bundles().QueryBundleLoadProgress(m_pack);
    SetText(LoadingProgress,
            Format(Localization::Get("Script/ResourcePackDownload_2"), Format("{0:F2}%", progress * 100)));
    if (LoadingBar) LoadingBar->SetValue(progress);
    SetText(LoadingFailed, Localization::Get(isWaiting ? "Script/ResourcePackDownload_Tips_3"
                                                       : "Script/ResourcePackDownload_3"));
}

void Component_ResolutionDownload::ClickConfirmDownload() {
    BundleDownloaderQueue::GetInstance().StartDownload(m_pack);
    Resolutions().ChangeResolution(m_resolution);  // takes effect once the pack is there
    ChangeStatue(Status::Loading);
}

void Component_ResolutionDownload::Retry() {
    BundleDownloaderQueue::GetInstance().StartDownload(m_pack);
}

void Component_ResolutionDownload::AllowWifi() {
    Bundles().ResolveState(m_pack);
}

void Component_ResolutionDownload::Close() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
