#include "save/cloud/Component_NGUI_ModalCloudMode.h"

#include "account/AuthMgr.h"
#include "core/game/GameSettings.h"
#include "engine/core/Waits.h"
#include "engine/platform/Device.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "login/LoginDialog.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/cloud/CloudDBMgr.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/settings/Modal_Settings.h"

namespace Texts = ScriptLocalization::Script;

namespace {
/// A free function, because this page is gone while the dialog covers it.
template <LoginPlatformId Platform>
void SignInWith(Callback<void()> hide) {
    Modal_Settings::OnShowEditProfileClicked(Platform, hide);
}
void ShowLoginDialog(bool isLogin) {
    if (isLogin) return ToastMgr::Toast(Texts::AlreadyLogin());
    using enum LoginPlatformId;
    PopupManager::Show(Make<LoginDialogDefinition>(
        &SignInWith<Google>, &SignInWith<Apple>, &SignInWith<QQ>, &SignInWith<Wechat>, &SignInWith<Facebook>,
        +[](LoginPlatformId platform) { Modal_Settings::OnShowEditProfileClicked(platform, {}); }));
}
}  // namespace

void Component_NGUI_ModalCloudMode::Describe(Fields<Component_NGUI_ModalCloudMode>& fields) {
    using T = Component_NGUI_ModalCloudMode;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::m_Tip_WhenLogin>().Require<&T::m_Tip_WhenNotLogin>();
    fields.Require<&T::m_SaveCDLabel>().Require<&T::m_LoadCDLabel>();
    fields.Require<&T::m_StatusLabel>().Require<&T::m_UidLabel>();
    fields.Require<&T::m_LoginBtn>();
    fields.Require<&T::m_SaveBtn>().Require<&T::m_LoadBtn>();
    fields.Handler<&T::CopyUserId>()
        .Handler<&T::OpenLoginDialog>()
        .Handler<&T::SaveAllFileWithDialogue>()
        .Handler<&T::LoadCloudDBWithDialogue>();
}

void Component_NGUI_ModalCloudMode::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    definition->CloseWithExternalTap = false;
}

void Component_NGUI_ModalCloudMode::OnEnable() {
    bool isLogin = AuthMgr::Instance().IsLogin();
    SetLoginStatus(isLogin);
    SetText(m_StatusLabel, isLogin ? Texts::CloudSave_Label_UID_2_B() : Texts::CloudSave_Label_UID_2_A());
    SetText(m_UidLabel, AuthMgr::Instance().GetUserId());
    if (isLogin) UpdateCD().Forget();
}

void Component_NGUI_ModalCloudMode::SetLoginStatus(bool isLogin) {
    Show(m_Tip_WhenLogin, isLogin);
    Show(m_Tip_WhenNotLogin, !isLogin);
    Show(m_LoginBtn, !isLogin);
    for (const Ref<Component>& part : {Ref<Component>(m_SaveCDLabel), Ref<Component>(m_LoadCDLabel),
                                       Ref<Component>(m_SaveBtn), Ref<Component>(m_LoadBtn)})
        Show(part, isLogin);
}

int64_t Component_NGUI_ModalCloudMode::TimeLeft(uint64_t lastTime) {
    int64_t pause = int64_t(GameSettings::S().CLOUD_SAVE_INTERVAL);
    int64_t left = int64_t(lastTime) + pause - CloudDBMgr::getInstance().requestNetworkTime().ToUnixSeconds();
    return left > pause ? 0 : std::max<int64_t>(left, 0);  // in case the clock was set back
}

Task<> Component_NGUI_ModalCloudMode::UpdateCD() {
    CancelToken whileOn = WhileOn();
    const ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    auto show = [](const Ref<UiLabel>& label, const Ref<UiButton>& button, const std::string& text,
                   int64_t left) {
        SetText(label, Format(text, TimeSpans::Format(double(left))));
        SetUsable(button, left == 0);
    };
    while (true) {
        show(m_SaveCDLabel, m_SaveBtn, Texts::CloudSave_label_CooldownS(), TimeLeft(cloud.cloudDBWriteTime));
        show(m_LoadCDLabel, m_LoadBtn, Texts::CloudSave_label_CooldownL(), TimeLeft(cloud.cloudDBReadTime));
        co_await DelayUnscaled(1, whileOn);
    }
}

void Component_NGUI_ModalCloudMode::CopyUserId() {
    const GameAccount& account = AuthMgr::Instance().GetGameAccount();
    std::string text = AuthMgr::Instance().GetUserId();
    if (account.IsLogin()) text += "\nGameID:" + account.GetGameId();
    Device::CopyToClipboard(text);
    ToastMgr::Toast(Texts::CopyIDSuccess());
}
void Component_NGUI_ModalCloudMode::OpenLoginDialog() {
    ShowLoginDialog(AuthMgr::Instance().IsLogin());
}
void Component_NGUI_ModalCloudMode::OpenLoginDialogForCloud() {
    ShowLoginDialog(AuthMgr::Instance().GetThirdPlugin().IsLogin());
}
void Component_NGUI_ModalCloudMode::SaveAllFileWithDialogue() {
    Modal_Settings::SaveAllFileWithDialogue_ByStaticFunc();
}
void Component_NGUI_ModalCloudMode::LoadCloudDBWithDialogue() {
    Modal_Settings::LoadCloudDBWithDialogue_ByStaticFunc();
}
