#include "account/Register.h"

#include "account/LoginMgr.h"

void RegisterAccount() {
    RegisterComponent<LoginMgr>();
}
