#include "account/Register.h"

#include "account/AuthMgr.h"
#include "account/HeadIconChange.h"
#include "account/login/LoginDialog.h"
#include "account/login/LoginMgr.h"
#include "account/login/UserIdentifyPanel.h"
#include "engine/script/Console.h"

void RegisterAccount() {
    AddAccountOptions();
    RegisterComponent<LoginMgr>();
    RegisterComponent<Component_NGUI_ModalLoginDialog>();
    RegisterComponent<UserIdentifyPanel>();
    HeadIconChange::Register();
    Console::AddValue(
        "player", [] { return AuthMgr::Instance().IsLogin() ? AuthMgr::Instance().GetGameId() : "nobody"; });
}
