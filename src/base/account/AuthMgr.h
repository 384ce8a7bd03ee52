#pragma once
#include "account/GameAccount.h"
#include "account/HalyardLogin.h"
#include "engine/core/Static.h"
#include "save/store/SaveOwner.h"

/// The current player: the account of the device's SDK, with which the player signs in to the game's server,
/// and the player's ids. It is itself a sign-in platform: the SDK's, but signed in only once the game's
/// server knows the player.
class AuthMgr : public Object, public IUserInfo {
public:
    static constexpr const char* IsMigrate = "IsMigrate";
    static constexpr const char* k_isFirstLogin = "IsFirstLogin";  // until the player first enters the game
    static constexpr const char* k_agreement = "YSXY_Clicked";     // the version that the player agreed to
    static constexpr const char* k_noToken = "__TIMEOUT";          // passed if no token came

    static AuthMgr& Instance() { return Static<AuthMgr>(); }
    AuthMgr();

    GameAccount& GetGameAccount() { return *_gameAccount; }
    HalyardLogin& GetThirdPlugin();
    bool autoLoginComplete = false;
    /// Begins a session at the game's server for the account signed in on the device. Empty on success.
    Task<std::string> LoginAtServer();
    /// The same without asking; does nothing if nobody is signed in, or the player must agree first.
    Task<std::string> SignInSilently();
    /// The same with the session that is still stored on this device, for developers.
    Task<bool> LoginAccountWithCache() { return _gameAccount->AutoLogin(); }

    /// Passes true once the player is signed in, or can't be without doing something.
    void Init(Callback<void(bool)> callback) override;
    bool IsLogin() const override { return _gameAccount->IsLogin(); }
    /// The account's id on its platform, used in the names of backups and logs. "default" and the device's id
    /// while nobody is signed in.
    std::string GetUserId() const override;
    std::string GetGameId() const { return _gameAccount->GetGameId(); }
    SaveOwner GetSaveOwner() const;  // as named in the player's saves
    void Login(LoginAnswer callback, LoginPlatformId platform) override {
        LoginWithMethod(std::move(callback), platform, true);
    }
    void LoginWithMethod(LoginAnswer callback, LoginPlatformId platform, bool silent);
    void Logout() override;

    /// Passes `k_noToken` if none comes within ten seconds.
    void AsyncToken(Callback<void(std::string)> callback) override;

    // While there are two saves, each start asks which one to keep.
    static bool InMigrate();
    static void StartMigrate() { SetMigrate(true); }
    static void StopMigrate() { SetMigrate(false); }
    void LoginForMigrate(MigrateAnswer callback, LoginPlatformId platform) override;
    Task<> MigrateFromLocal(std::string database) override;

    bool SupportCloudDB() const override { return _userInfo->SupportCloudDB(); }
    bool SupportLogin() const override { return _userInfo && _userInfo->SupportLogin(); }
    void MigrateFromSdCard(const std::string& database, Callback<void(int)> callback) override {
        _userInfo->MigrateFromSdCard(database, std::move(callback));
    }
    /// Not while the player still has to choose a save.
    void BackupDatabase(const std::string& database) override;
    void DeleteSdCardDb(Callback<void(bool)> callback) override {
        _userInfo->DeleteSdCardDb(std::move(callback));
    }
    void ShowNativeDialog(Callback<void(bool)> callback, const std::string& title, const std::string& content,
                          const std::string& ok, const std::string& cancel) override {
        _userInfo->ShowNativeDialog(std::move(callback), title, content, ok, cancel);
    }
    std::vector<LoginPlatformId> SupportPlatform() const override {
        return _userInfo ? _userInfo->SupportPlatform() : std::vector<LoginPlatformId>();
    }
    std::string AuthType() const override { return _userInfo->AuthType(); }
    std::string SecondType() const override { return _userInfo->SecondType(); }
    std::string ThirdPlatformID() const override { return _userInfo->ThirdPlatformID(); }
    Task<std::string> ThirdToken() override { return _userInfo->ThirdToken(); }

private:
    Task<> ProcessAutoLogin(Callback<void(bool)> callback);
    static void SetMigrate(bool on);

    Shared<HalyardLogin> _userInfo;
    Shared<GameAccount> _gameAccount;
};
