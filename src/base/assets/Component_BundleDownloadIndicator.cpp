#include "assets/Component_BundleDownloadIndicator.h"

#include "assets/BundleDownloaderQueue.h"
#include "assets/Component_ResolutionDownload.h"
#include "core/services/ServiceLocator.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiSprite.h"
#include "popups/PopupManager.h"

void Component_BundleDownloadIndicator::Describe(Fields<Component_BundleDownloadIndicator>& fields) {
    using T = Component_BundleDownloadIndicator;
    fields.Require<&T::Indicator>().Require<&T::DowloadSprite>();
    fields.Require<&T::Downloading>().Require<&T::Failed>().Require<&T::NeedWifi>();
    fields.Handler<&T::OnButtonClick>();
}

void Component_BundleDownloadIndicator::Update() {
    const auto& downloads = BundleDownloaderQueue::GetInstance().GetDownloadingList();
    Show(Indicator, !downloads.empty());
    if (downloads.empty()) return;
    const std::string& pack = downloads.front().BundleName;
    auto& bundles = ServiceLocator::Instance().GetService<IBundleMgr>();
    BundleLoadState state = bundles.QueryBundleLoadStatus(pack);
    bool isFailed = state == BundleLoadState::Failed, isWaiting = state == BundleLoadState::WaitingWifi;
    Show(Failed, isFailed);
    Show(NeedWifi, isWaiting);
    Show(Downloading, !isFailed && !isWaiting);
    DowloadSprite->SetFillAmount(bundles.QueryBundleLoadProgress(pack));
}

void Component_BundleDownloadIndicator::OnButtonClick() {
    const auto& downloads = BundleDownloaderQueue::GetInstance().GetDownloadingList();
    if (downloads.empty()) return;
    const std::string& pack = downloads.front().BundleName;
    auto& resolutions = ServiceLocator::Instance().GetService<IResolutionService>();
    if (resolutions.GetResolutionEnumFromPackName(pack) != ResolutionEnum::Unset)
        PopupManager::Show(
            Make<ResolutionDownloadDefinition>(ResolutionDownloadDefinition::Status::Loading, pack));
}
