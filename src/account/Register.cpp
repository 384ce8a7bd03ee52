#include "account/Register.h"

#include "account/HeadIconChange.h"
#include "account/LoginMgr.h"

void RegisterAccount() {
    RegisterComponent<LoginMgr>();
    HeadIconChange::Register();
}
