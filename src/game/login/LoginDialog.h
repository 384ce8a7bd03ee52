#pragma once
#include <vector>

#include "account/IUserInfo.h"
#include "engine/ui/UiGrid.h"
#include "popups/ModalDialogDefinition.h"

class UiButton;

/// Asks for the platform to sign in with. The actions of the first five get a callback that hides the dialog;
/// a button without an action does nothing.
class LoginDialogDefinition : public ModalDialogDefinition {
public:
    using LoginAction = Callback<void(Callback<void()> hide)>;
    LoginDialogDefinition(LoginAction google, LoginAction apple, LoginAction qq, LoginAction wechat,
                          LoginAction facebook, Callback<void(LoginPlatformId)> common);

    LoginAction googleLoginAction, appleLoginAction, qqLoginAction, wechatLoginAction, facebookLoginAction;
    Callback<void(LoginPlatformId)> commonLoginAction;  // for the other platforms
};

/// Shows a button for each platform that this device offers.
class Component_NGUI_ModalLoginDialog : public Component, public IModalDialog {
public:
    void Start() override;
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Hide();
    static void Describe(Fields<Component_NGUI_ModalLoginDialog>& fields);

private:
    void Choose(LoginPlatformId platform);

    Ref<UiButton> m_GoogleLoginBtn, m_AppleLoginBtn, m_QQLoginBtn, m_WechatBtn, m_FacebookBtn, m_YahooBtn,
        m_MicrosoftBtn;
    Ref<UiGrid> m_UIGrid;
    Shared<LoginDialogDefinition> m_definition;
};
