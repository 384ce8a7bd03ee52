#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Task.h"

/// The accounts with which this device signs players in. Besides its public id, each has a secret;
/// they are in a file that only the player can read. If it is lost, the newest copy in the folders
/// next to it replaces it.
class DeviceAccounts {
public:
    static constexpr const char* k_file = "accounts";

    struct Account {
        std::string id, secret;
        static void Describe(Fields<Account>& fields);
    };

    /// The signed-in player; none after a sign-out. The first player on a device is signed in from the start.
    static const Account* Current();
    static void SignOut();
    /// Asks which player it is; none if they cancel.
    static Task<const Account*> Choose();
    /// Keeps a copy in one of the folders of the player's data. It must never leave the device.
    static void CopyTo(const std::string& folder);

    static void Describe(Fields<DeviceAccounts>& fields);

private:
    static DeviceAccounts& Get();
    static const Account* Use(int number);
    /// None if the file is missing or damaged.
    static std::optional<DeviceAccounts> Read(const std::string& folder);
    static std::optional<DeviceAccounts> ReadNewestCopy();
    void AddFromCopies();
    void Save();
    void SaveTo(const std::string& folder) const;

    bool m_isRead = false;
    std::vector<Account> m_accounts;
    int m_current = -1;
};
