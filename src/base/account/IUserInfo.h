#pragma once
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Task.h"

ENUM(LoginPlatformId, Default, Google, Apple, QQ, Wechat, Facebook, Twitter, Anonymously, Github, Yahoo,
     Microsoft)
ENUM(MigrateStatus, Success, WaitUserConfirm, LoginFailed)

/// A sign-in platform. Methods with a callback answer through it, at once or later.
struct IUserInfo {
    using LoginAnswer = Callback<void(bool success, bool canceled)>;
    using MigrateAnswer = Callback<void(MigrateStatus, std::string message)>;

    virtual ~IUserInfo() = default;
    virtual bool IsLogin() const = 0;
    virtual bool SupportCloudDB() const = 0;
    virtual bool SupportLogin() const = 0;  // whether players can sign in themselves
    /// The account's id; only while somebody is signed in.
    virtual std::string GetUserId() const = 0;
    virtual void Login(LoginAnswer callback, LoginPlatformId platform) = 0;
    virtual void Logout() = 0;
    virtual void Init(Callback<void(bool)> callback) = 0;

    // Saves of other accounts, and on the storage card.
    virtual void LoginForMigrate(MigrateAnswer callback, LoginPlatformId platform) = 0;
    /// Replaces the card's save with this device's.
    virtual Task<> MigrateFromLocal(std::string database) = 0;
    /// Replaces this device's save with the card's. The result is a `CardResult`.
    virtual void MigrateFromSdCard(const std::string& database, Callback<void(int result)> callback) = 0;
    /// Updates the card's copy to this device's newest checked one.
    virtual void BackupDatabase(const std::string& database) = 0;
    virtual void DeleteSdCardDb(Callback<void(bool)> callback) = 0;
    virtual void ShowNativeDialog(Callback<void(bool)> callback, const std::string& title,
                                  const std::string& content, const std::string& ok,
                                  const std::string& cancel) = 0;

    /// Each gets its own button.
    virtual std::vector<LoginPlatformId> SupportPlatform() const = 0;
    virtual void AsyncToken(Callback<void(std::string token)> callback) = 0;
    // Used to request a key for the cloud storage.
    virtual std::string AuthType() const = 0;
    virtual std::string SecondType() const = 0;
    // Used to sign in at the game's server. The token is secret.
    virtual std::string ThirdPlatformID() const = 0;
    virtual Task<std::string> ThirdToken() = 0;
};
