#pragma once
#include <optional>

#include "account/IUserInfo.h"
#include "platform/sdk/HalyardRecords.h"

/// Signs the player in through the device's SDK: silently at the start, and on request in the login scene.
class HalyardLogin : public Object, public IUserInfo {
public:
    bool IsLogin() const override { return userInfo.has_value(); }
    bool SupportCloudDB() const override { return true; }
    bool SupportLogin() const override { return true; }
    std::string GetUserId() const override;
    void Login(LoginAnswer callback, LoginPlatformId platform) override;
    void LoginNotSilent(LoginAnswer callback, LoginPlatformId platform);
    void Logout() override;
    void Init(Callback<void(bool)> callback) override;

    /// Players who sign in find their own saves: the SDK has no others to ask about.
    void LoginForMigrate(MigrateAnswer callback, LoginPlatformId platform) override;
    // The card is a folder on this machine (`StorageCard`).
    Task<> MigrateFromLocal(std::string database) override;
    void MigrateFromSdCard(const std::string& database, Callback<void(int)> callback) override;
    void BackupDatabase(const std::string& database) override;
    void DeleteSdCardDb(Callback<void(bool)> callback) override;
    void ShowNativeDialog(Callback<void(bool)> callback, const std::string& title, const std::string& content,
                          const std::string& ok, const std::string& cancel) override;

    std::vector<LoginPlatformId> SupportPlatform() const override { return {LoginPlatformId::Apple}; }
    void AsyncToken(Callback<void(std::string)> callback) override { callback(""); }
    std::string AuthType() const override { return "Halyard"; }
    std::string SecondType() const override { return ""; }
    std::string ThirdPlatformID() const override { return "Halyard"; }
    Task<std::string> ThirdToken() override;

    // The player used the device's own screens to sign out, or in as somebody else.
    void OnAccountChanged(AuthAccountInfo account) { userInfo = std::move(account); }
    void OnLogoutSuccess();

private:
    struct Outcome {
        std::optional<AuthAccountInfo> account;
        bool canceled = false;
        std::string message;
    };
    /// The SDK's answer to the next sign-in request.
    Task<Outcome> HearAnswer(bool silent);
    Task<> StartLogin(LoginAnswer callback, bool silent, bool initial);
    Task<> StartMigration(MigrateAnswer callback);
    void OnSignedIn(bool isNews);
    void TellUserId();
    Task<> WriteToCard(std::string database);

    std::optional<AuthAccountInfo> userInfo;      // who is signed in
    TaskSource<Outcome> m_run;                    // the current sign-in
    bool m_isWriting = false, m_hasNews = false;  // to the card, and for it
};
