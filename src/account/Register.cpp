#include "account/Register.h"

#include "account/LoginMgr.h"
#include "engine/core/Scene.h"

void RegisterAccount() {
    RegisterComponent<LoginMgr>();
}
