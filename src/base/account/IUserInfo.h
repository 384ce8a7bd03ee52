#pragma once
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Task.h"

ENUM(LoginPlatformId, Default, Google, Apple, QQ, Wechat, Facebook, Twitter, Anonymously, Github, Yahoo,
     Microsoft)
ENUM(MigrateStatus, Success, WaitUserConfirm, LoginFailed)

/// A sign-in platform. What takes a callback answers through it, at once or later.
struct IUserInfo {
    using LoginAnswer = Callback<void(bool success, bool canceled)>;
    using MigrateAnswer = Callback<void(MigrateStatus, std::string message)>;

    virtual ~IUserInfo() = default;
    virtual bool IsLogin() const = 0;
    virtual bool SupportCloudDB() const = 0;
    virtual bool SupportLogin() const = 0;  // the player can sign in himself
    /// Of the account; only while somebody is signed in.
    virtual std::string GetUserId() const = 0;
    virtual void Login(LoginAnswer callback, LoginPlatformId platform) = 0;
    virtual void Logout() = 0;
    virtual void Init(Callback<void(bool)> callback) = 0;

    // Saves of other accounts, and on the storage card.
    virtual void LoginForMigrate(MigrateAnswer callback, LoginPlatformId platform) = 0;
    /// This device's save takes the place of another one on the card.
    virtual Task<> MigrateFromLocal(std::string database) = 0;
    /// The card's save takes the place of this device's. The answer is a `CardResult`.
    virtual void MigrateFromSdCard(const std::string& database, Callback<void(int result)> callback) = 0;
    /// Brings the card's copy up to the newest checked one of this device.
    virtual void BackupDatabase(const std::string& database) = 0;
    virtual void DeleteSdCardDb(Callback<void(bool)> callback) = 0;
    virtual void ShowNativeDialog(Callback<void(bool)> callback, const std::string& title,
                                  const std::string& content, const std::string& ok,
                                  const std::string& cancel) = 0;

    /// Each gets a button of its own.
    virtual std::vector<LoginPlatformId> SupportPlatform() const = 0;
    virtual void AsyncToken(Callback<void(std::string token)> callback) = 0;
    // With these the player asks for a key to the cloud storage.
    virtual std::string AuthType() const = 0;
    virtual std::string SecondType() const = 0;
    // With these he signs in at the game's server. The token is secret.
    virtual std::string ThirdPlatformID() const = 0;
    virtual Task<std::string> ThirdToken() = 0;
};
