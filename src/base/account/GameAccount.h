#pragma once
#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "server/client/ErrorMessage.h"
#include "server/client/Outcome.h"
#include "server/client/UserInfo.h"

/// The player's session at the game's server, and what the server knew about them at sign-in.
class GameAccount : public Object {
public:
    GameAccount();

    bool IsLogin() const { return _userInfo.has_value(); }
    // All are empty while nobody is signed in.
    const UserInfo* GetUserInfo() const { return _userInfo ? &*_userInfo : nullptr; }
    /// For callers whose requests change it on the server.
    EggStorageDTO* GetEggStorage() { return _userInfo ? &_userInfo->EggStorage : nullptr; }
    std::string GetGameId() const { return _userInfo ? _userInfo->GameID : ""; }  // names the player's saves
    std::string GetPureGameId() const;                                            // the server's id for them
    std::string GetThirdUid() const { return _userInfo ? _userInfo->GetThirdId() : ""; }

    /// Begins a session with the platform's credentials. Empty on success, or if somebody signed in or out in
    /// the meantime; otherwise the server's code.
    Task<std::string> LoginWithThirdPlat(std::string token, std::string platformId);
    /// Resumes the last session, if its token is still stored and the server still knows it.
    Task<bool> AutoLogin();
    bool IsSigningIn() const { return m_login && !m_login.IsDone(); }
    static constexpr const char* k_wrongSecret = "E_CRED";
    /// With a full disk, the server inside the game can't sign anybody in.
    static bool HasNoRoom();
    /// Tells the player why a sign-in failed, and what they can do.
    static void TellFailure(const std::string& error);
    /// With `fire`, notifies everybody.
    void Logout(bool fire);

    /// From now on the account follows the device's.
    void FollowDevice() { started = true; }

private:
    Task<> WaitForLogin();
    void OnLoginSuccess(UserInfo info);
    Task<> OnAccountSwitch();

    std::optional<UserInfo> _userInfo;
    bool started = false;
    Task<Outcome<UserInfo, ErrorMessage>> m_login;  // the latest one
    int m_changes = 0;                              // number of sign-ins and sign-outs
};
