#include "login/LoginDialog.h"

#include <algorithm>

#include "account/AuthMgr.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "popups/Component_NGUI_UITransition.h"

LoginDialogDefinition::LoginDialogDefinition(LoginAction google, LoginAction apple, LoginAction qq,
                                             LoginAction wechat, LoginAction facebook,
                                             Callback<void(LoginPlatformId)> common)
    : ModalDialogDefinition("ModalDialogLogin"),
      googleLoginAction(std::move(google)),
      appleLoginAction(std::move(apple)),
      qqLoginAction(std::move(qq)),
      wechatLoginAction(std::move(wechat)),
      facebookLoginAction(std::move(facebook)),
      commonLoginAction(std::move(common)) {}

void Component_NGUI_ModalLoginDialog::Describe(Fields<Component_NGUI_ModalLoginDialog>& fields) {
    using T = Component_NGUI_ModalLoginDialog;
    fields.Require<&T::m_GoogleLoginBtn>().Require<&T::m_AppleLoginBtn>();
    fields.Require<&T::m_QQLoginBtn>().Require<&T::m_WechatBtn>();
    fields.Require<&T::m_FacebookBtn>().Require<&T::m_YahooBtn>();
    fields.Require<&T::m_MicrosoftBtn>().Require<&T::m_UIGrid>();
    fields.Handler<&T::Hide>();
}

void Component_NGUI_ModalLoginDialog::Start() {
    const std::vector<LoginPlatformId> offered = AuthMgr::Instance().SupportPlatform();
    for (auto& [button, platform] : {std::pair(m_GoogleLoginBtn, LoginPlatformId::Google),
                                     {m_AppleLoginBtn, LoginPlatformId::Apple},
                                     {m_QQLoginBtn, LoginPlatformId::QQ},
                                     {m_WechatBtn, LoginPlatformId::Wechat},
                                     {m_FacebookBtn, LoginPlatformId::Facebook},
                                     {m_YahooBtn, LoginPlatformId::Yahoo},
                                     {m_MicrosoftBtn, LoginPlatformId::Microsoft}}) {
        Show(button, std::ranges::count(offered, platform));
        button->PressedDown.Add({this, [this, platform] { Choose(platform); }});
    }
    m_UIGrid->Reposition();
}

void Component_NGUI_ModalLoginDialog::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    m_definition = definition.As<LoginDialogDefinition>();
}

void Component_NGUI_ModalLoginDialog::Choose(LoginPlatformId platform) {
    if (!m_definition) return;
    auto start = [&](const LoginDialogDefinition::LoginAction& action) {
        // Another popup may have covered it by then, so this closes it and no other.
        if (action) action({m_definition.Get(), [asked = m_definition.Get()] { asked->TryClosePanel(); }});
    };
    switch (platform) {
        case LoginPlatformId::Google: return start(m_definition->googleLoginAction);
        case LoginPlatformId::Apple: return start(m_definition->appleLoginAction);
        case LoginPlatformId::QQ: return start(m_definition->qqLoginAction);
        case LoginPlatformId::Wechat: return start(m_definition->wechatLoginAction);
        case LoginPlatformId::Facebook: return start(m_definition->facebookLoginAction);
        default: m_definition->commonLoginAction(platform); Hide();
    }
}

void Component_NGUI_ModalLoginDialog::Hide() {
    if (auto transition = GetComponent<Component_NGUI_UITransition>()) transition->Hide();
}
