#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Task.h"

/// The accounts with which this device signs players in. Each has a secret beside its id, which everybody may
/// know; they lie in a file that only the player can read. Should it be lost, the newest of its copies in the
/// folders beside it takes its place.
class DeviceAccounts {
public:
    static constexpr const char* k_file = "accounts";

    struct Account {
        std::string id, secret;
        static void Describe(Fields<Account>& fields);
    };

    /// Who is signed in; none after a sign-out. The first player of a device is so from the start.
    static const Account* Current();
    static void SignOut();
    /// Asks the player who he is; none when he goes without an answer.
    static Task<const Account*> Choose();
    /// Keeps a copy in one of the folders of the player's data. It must never leave the device.
    static void CopyTo(const std::string& folder);

    static void Describe(Fields<DeviceAccounts>& fields);

private:
    static DeviceAccounts& Get();
    static const Account* Use(int number);
    /// None for a file that is missing or damaged.
    static std::optional<DeviceAccounts> Read(const std::string& folder);
    static std::optional<DeviceAccounts> ReadNewestCopy();
    void Save();
    void SaveTo(const std::string& folder) const;

    bool m_isRead = false;
    std::vector<Account> m_accounts;
    int m_current = -1;
};
