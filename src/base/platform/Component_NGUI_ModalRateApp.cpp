#include "platform/Component_NGUI_ModalRateApp.h"

#include "core/app/Deployment.h"
#include "core/app/SROptions.h"
#include "core/app/ZoUtils.h"
#include "engine/core/Log.h"
#include "engine/platform/Device.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

namespace {
void Say(const char* term) {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(
                           Localization::Get("Script/Dialog_Rate_Success_Title"), Localization::Get(term)),
                       PopupAdditionMode::STACK);
}
}  // namespace

void Component_NGUI_ModalRateApp::Describe(Fields<Component_NGUI_ModalRateApp>& fields) {
    using T = Component_NGUI_ModalRateApp;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("stars", &T::m_stars).Require("full", &T::m_full).Require("empty", &T::m_empty);
    fields.Handler<&T::RatePressed>();
}

void Component_NGUI_ModalRateApp::ShowPopup() {
    PopupManager::Show(ModalDialogDefinition::Create("ModalDialogRateApp"));
}

void Component_NGUI_ModalRateApp::Awake() {
    for (int i = 0; i < int(m_stars.size()); ++i)
        m_stars[size_t(i)]->GetComponent<UiButton>()->Clicked.Add({this, [this, i] { StarPressed(i); }});
    StarPressed(-1);
}

void Component_NGUI_ModalRateApp::StarPressed(int star) {
    m_chosen = star;
    for (int i = 0; i < int(m_stars.size()); ++i) m_stars[size_t(i)]->SetSprite(i <= star ? m_full : m_empty);
}

void Component_NGUI_ModalRateApp::RatePressed() {
    constexpr int k_good = 2;
    if (IsClosing()) return;
    if (m_chosen < 0) return Say("Script/Rate_none");
    ConfirmButtonPressed();
    m_chosen < k_good ? Say("Script/Dialog_Rate_Success_Body") : ZoUtils::OpenFablecrestStorePage();
}

void Component_NGUI_ModalRateApp::openAPPinMarket(const std::string& appid) {
    std::string page = Deployment::Get().storePage + appid;
    if (GameDebugHelper::S().isDebugMode) LogError("跳转到:" + page);
    Device::OpenAddress(page);
}
