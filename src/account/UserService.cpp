#include "account/UserService.h"

#include "core/app/Context.h"
#include "core/services/ZoServices.h"
#include "engine/text/Hashes.h"
#include "save/store/IPersistencyService.h"

void UserService::Start() {
    constexpr const char* k_key = "userService_UserId";
    IPersistencyService& store = ZoServices::GetDB();
    m_isFirstInstall = !store.HasKey(k_key);
    if (m_isFirstInstall) store.SetString(k_key, Md5Text(NewGuid()), true);
    m_userId = store.GetString(k_key);
    Context::PutData("ctx/coreapp", "userid", m_userId, true);
}
