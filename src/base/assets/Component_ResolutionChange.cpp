#include "assets/Component_ResolutionChange.h"

#include "assets/BundleDownloaderQueue.h"
#include "assets/Component_ResolutionDownload.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

namespace {
constexpr Vector3 k_corner{134, 118};  // offset from a button's centre to its corner

IResolutionService& Resolutions() {
    return ServiceLocator::Instance().GetService<IResolutionService>();
}

/// A quality's name, and whether it is available.
std::string StateText(ResolutionEnum resolution) {
    const char* state = "Script/ResolutionChange_State_2";
    switch (Resolutions().GetResolutionPackage(resolution).Statue) {
        case ResolutionStatue::Loaded: state = "Script/ResolutionChange_State_1"; break;
        case ResolutionStatue::Loading: state = "Script/ResolutionChange_State_3"; break;
        default: break;
    }
    return IResolutionService::QueryResolutionName(resolution) + "\n" + Localization::Get(state);
}
}  // namespace

void Component_ResolutionChange::Describe(Fields<Component_ResolutionChange>& fields) {
    using T = Component_ResolutionChange;
    fields.Require<&T::high>().Require<&T::mid>().Require<&T::low>();
    fields.Require<&T::CurrentResolution>().Require<&T::Indicator>();
    fields.Require<&T::LowButton>().Require<&T::MidButton>().Require<&T::HighButton>();
    fields.Handler<&T::ClickLow>().Handler<&T::ClickMid>().Handler<&T::ClickHigh>();
    fields.Handler<&T::Save>().Handler<&T::Close>();
}

void Component_ResolutionChange::Open() {
    auto popup = ModalDialogDefinition::Create("ModalDialogResolutionChange");
    popup->CloseWithExternalTap = false;
    PopupManager::Show(popup);
}

void Component_ResolutionChange::Awake() {
    crtSettings = Resolutions().QueryCurrentResolution();
    SetText(CurrentResolution, Format(Localization::Get("Script/ResolutionChange_Setting"),
                                      IResolutionService::QueryResolutionName(crtSettings)));
    Select(crtSettings);
}

void Component_ResolutionChange::Update() {
    SetText(high, StateText(ResolutionEnum::High));
    SetText(mid, StateText(ResolutionEnum::Middle));
    SetText(low, StateText(ResolutionEnum::Low));
}

void Component_ResolutionChange::Select(ResolutionEnum resolution) {
    userSelect = resolution;
    Ref<Node> button = resolution == ResolutionEnum::Low      ? LowButton
                       : resolution == ResolutionEnum::Middle ? MidButton
                                                              : HighButton;
    Indicator->SetLocalPosition(button->LocalPosition() + k_corner);
}

void Component_ResolutionChange::Save() {
    if (userSelect == crtSettings) return Close();
    if (Resolutions().IsResolutionLoadedOrStartLoading(userSelect)) {
        if (!Resolutions().ChangeResolution(userSelect))
            ToastMgr::Toast(Format(Localization::Get("Script/ResourcePackDownload_Tips_2"),
                                   IResolutionService::QueryResolutionName(userSelect)));
        Close();
    } else if (BundleDownloaderQueue::GetInstance().IsFull()) {
        ToastMgr::Toast(Localization::Get("Script/ResourcePackDownload_Tips_4"));
    } else {
        PopupManager::Show(Make<ResolutionDownloadDefinition>(ResolutionDownloadDefinition::Status::Asking,
                                                              Resolutions().GetPackName(userSelect)),
                           PopupAdditionMode::REPLACE);
    }
}

void Component_ResolutionChange::Close() {
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
