#pragma once
#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "server/client/ErrorMessage.h"
#include "server/client/Outcome.h"
#include "server/client/UserInfo.h"

/// The player's session at the game's server, and what the server knew of him at the sign-in.
class GameAccount : public Object {
public:
    GameAccount();

    bool IsLogin() const { return _userInfo.has_value(); }
    // All are empty while nobody is signed in.
    const UserInfo* GetUserInfo() const { return _userInfo ? &*_userInfo : nullptr; }
    /// For who has the server change them.
    EggStorageDTO* GetEggStorage() { return _userInfo ? &_userInfo->EggStorage : nullptr; }
    std::string GetGameId() const { return _userInfo ? _userInfo->GameID : ""; }  // names his saves
    std::string GetPureGameId() const;                                            // the server's id of him
    std::string GetThirdUid() const { return _userInfo ? _userInfo->GetThirdId() : ""; }

    /// Begins a session with the platform's credentials. Empty when it went well, or when somebody signed in
    /// or out meanwhile; else the server's code.
    Task<std::string> LoginWithThirdPlat(std::string token, std::string platformId);
    /// Goes on with the session of the last sign-in, if its token is still kept and the server still knows
    /// it.
    Task<bool> AutoLogin();
    bool IsSigningIn() const { return m_login && !m_login.IsDone(); }
    static constexpr const char* k_wrongSecret = "E_CRED";
    /// On a full disk the server inside the game signs nobody in.
    static bool HasNoRoom();
    /// Says why a sign-in didn't work, and what the player can do.
    static void TellFailure(const std::string& error);
    /// With `fire`, everybody hears of it.
    void Logout(bool fire);

    /// From now on the account follows that of the device.
    void FollowDevice() { started = true; }

private:
    Task<> WaitForLogin();
    void OnLoginSuccess(UserInfo info);
    Task<> OnAccountSwitch();

    std::optional<UserInfo> _userInfo;
    bool started = false;
    Task<Outcome<UserInfo, ErrorMessage>> m_login;  // the last one
    int m_changes = 0;                              // sign-ins and sign-outs
};
