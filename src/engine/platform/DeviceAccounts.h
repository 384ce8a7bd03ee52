#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Task.h"

/// The accounts with which this device signs players in. Each has a secret beside its id, which everybody may
/// know; they lie in a file that only the player can read.
class DeviceAccounts {
public:
    struct Account {
        std::string id, secret;
        static void Describe(Fields<Account>& fields);
    };

    /// Who is signed in; none after a sign-out. The first player of a device is so from the start.
    static const Account* Current();
    static void SignOut();
    /// Asks the player who he is; none when he goes without an answer.
    static Task<const Account*> Choose();

    static void Describe(Fields<DeviceAccounts>& fields);

private:
    static DeviceAccounts& Get();
    static const Account* Use(int number);
    void Save();

    bool m_isRead = false;
    std::vector<Account> m_accounts;
    int m_current = -1;
};
