#include "login/Register.h"

#include "account/AuthMgr.h"
#include "core/app/SROptions.h"
#include "core/game/SavedParts.h"
#include "engine/files/Preferences.h"
#include "engine/platform/CrashReports.h"
#include "engine/script/Console.h"
#include "foundation/logging/LoggerManager.h"
#include "login/HeadIconChange.h"
#include "login/LoginDialog.h"
#include "login/LoginMgr.h"
#include "login/RealNamePanel.h"
#include "login/TitleLogo.h"
#include "login/UserIdentifyPanel.h"
#include "save/records/PlayerRecord.h"
#include "save/records/SettingsRecord.h"
#include "sound/AudioManager.h"

namespace {
/// What the server keeps for the player is missing as well.
void ReportLackOfUser(const SaveData_PlayerData&) {
    constexpr const char* k_report = "SaveData_PlayerData InitGameWithLoadedPlayerData userInfo is null";
    if (AuthMgr::Instance().GetGameAccount().GetUserInfo()) return;
    if (GameDebugHelper::S().isDebugMode && SROptions::S().SaveDataPlayerError) throw NoneError(k_report);
    AnalyticsUtils::Debug2ServerTimeStamp(k_report);
    CrashReports::Log(k_report);
}
}  // namespace

void RegisterAccount() {
    AddAccountOptions();
    SavedParts<SaveData_PlayerData>::Add([](SaveData_PlayerData&) {}, &ReportLackOfUser);
    SavedParts<SaveData_Settings>::Add(
        [](SaveData_Settings&) { Preferences::SetInt(LoginMgr::k_silent, !AudioManager::S().IsSoundOn); },
        [](const SaveData_Settings& saved) { Preferences::SetInt(LoginMgr::k_silent, !saved.m_soundOn); });
    RegisterComponent<LoginMgr>();
    RegisterComponent<Component_NGUI_ModalLoginDialog>();
    RegisterComponent<UserIdentifyPanel>();
    RegisterComponent<TitleLogo>();
    RegisterComponent<RealNamePanel>();
    HeadIconChange::Register();
    Console::AddValue(
        "player", [] { return AuthMgr::Instance().IsLogin() ? AuthMgr::Instance().GetGameId() : "nobody"; });
}
