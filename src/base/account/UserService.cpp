#include "account/UserService.h"

#include "core/app/Context.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/text/Hashes.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_key = "userService_UserId";
constexpr const char* k_duplicate = "521214d453fe36d20ac094dec9916bbd";  // several players share it

std::string NewId() {
    std::string id = Md5Text(NewGuid());
    LogInfo("Generated Id for user: " + id + "[skipDeviceID:True]");
    return id;
}
}  // namespace

const std::string& UserService::GetUserID() {
    if (m_userId.empty()) m_userId = NewId();
    return m_userId;
}

void UserService::Start() {
    IPersistencyService& store = ZoServices::GetDB();
    m_isFirstInstall = !store.HasKey(k_key);
    if (!m_isFirstInstall) m_userId = store.GetString(k_key);
    if (!m_isFirstInstall) LogInfo("User found in data storage. Reading userId from database: " + m_userId);
    if (m_userId == k_duplicate) {
        m_userId = NewId();
        LogInfo("User id is in known duplicate user id's map, so regenerating [oldUserId:" +
                std::string(k_duplicate) + ", newUserId:" + m_userId + "]");
    } else if (m_userId.empty()) {
        m_userId = NewId();
        LogInfo("User cannot be found in data storage (firstInstall:true). Generating userId: " + m_userId);
    }
    store.SetString(k_key, m_userId, true);
    Context::PutData("ctx/coreapp", "userid", m_userId);
}
