#include "engine/platform/DeviceAccounts.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"
#include "engine/text/Format.h"
#include "engine/text/Hashes.h"
#include "engine/text/Localization.h"

namespace {
std::string FileIn(const std::string& folder) {
    return Files::Join(folder, DeviceAccounts::k_file);
}
std::string Text(const char* name) {
    return Localization::Get(std::string("Device/") + name);
}
}  // namespace

void DeviceAccounts::Account::Describe(Fields<Account>& fields) {
    fields.Add<&Account::id>().Add<&Account::secret>();
}
void DeviceAccounts::Describe(Fields<DeviceAccounts>& fields) {
    fields.Add("accounts", &DeviceAccounts::m_accounts).Add("current", &DeviceAccounts::m_current);
}

std::optional<DeviceAccounts> DeviceAccounts::Read(const std::string& folder) {
    std::optional<DeviceAccounts> read;
    if (auto text = Files::TryRead(FileIn(folder))) read = FromJsonText<DeviceAccounts>(*text);
    return read && !read->m_accounts.empty() ? read : std::nullopt;
}

std::optional<DeviceAccounts> DeviceAccounts::ReadNewestCopy() {
    std::optional<DeviceAccounts> newest;
    int64_t time = 0;
    for (const std::string& name : Files::List(Places::Data())) {
        std::string folder = Files::Join(Places::Data(), name);
        if (Files::ChangeTicks(FileIn(folder)) <= time) continue;
        std::optional<DeviceAccounts> copy = Read(folder);
        if (!copy) continue;
        newest = copy;
        time = Files::ChangeTicks(FileIn(folder));
    }
    return newest;
}

/// If folders of two devices were merged, the file may be from one of them and the saves from the other.
void DeviceAccounts::AddFromCopies() {
    for (const std::string& name : Files::List(Places::Data())) {
        const std::optional<DeviceAccounts> copy = Read(Files::Join(Places::Data(), name));
        if (!copy) continue;
        for (const Account& account : copy->m_accounts)
            if (std::ranges::find(m_accounts, account.id, &Account::id) == m_accounts.end())
                m_accounts.push_back(account);
    }
}

DeviceAccounts& DeviceAccounts::Get() {
    DeviceAccounts& all = Static<DeviceAccounts>();
    if (all.m_isRead) return all;
    std::optional<DeviceAccounts> read = Read(Places::Data());
    if (read) {
        all = *read;
    } else {
        std::string file = FileIn(Places::Data());
        if (Files::Exists(file)) Files::Copy(file, file + ".damaged");  // it may be possible to repair it
        all = ReadNewestCopy().value_or(DeviceAccounts());
        if (all.m_accounts.empty()) all.m_accounts = {{Device::Id(), NewGuid()}}, all.m_current = 0;
        all.Save();
    }
    all.m_isRead = true;
    return all;
}

void DeviceAccounts::Save() {
    m_isRead = false;  // accounts that can't be written don't count
    SaveTo(Places::Data());
    m_isRead = true;
}
void DeviceAccounts::SaveTo(const std::string& folder) const {
    Files::Replace(FileIn(folder), ToJson(*this).Text(), 0600);
}
void DeviceAccounts::CopyTo(const std::string& folder) {
    Get().SaveTo(folder);
}

const DeviceAccounts::Account* DeviceAccounts::Current() {
    const DeviceAccounts& all = Get();
    bool isSignedIn = all.m_current >= 0 && all.m_current < int(all.m_accounts.size());
    return isSignedIn ? &all.m_accounts[size_t(all.m_current)] : nullptr;
}

const DeviceAccounts::Account* DeviceAccounts::Use(int number) {
    Get().m_current = number;
    Get().Save();
    return Current();
}
void DeviceAccounts::SignOut() {
    Use(-1);
}

Task<const DeviceAccounts::Account*> DeviceAccounts::Choose() {
    Get().AddFromCopies();
    for (int i = 0; i < int(Get().m_accounts.size()); ++i)
        if (co_await NativeDialog::Show(Text("SignIn"), Format(Text("SignIn_As"), i + 1), Text("SignIn_Yes"),
                                        Text("SignIn_Other")))
            co_return Use(i);
    if (!co_await NativeDialog::Show(Text("SignIn"), Text("SignIn_New"), Text("SignIn_Begin"),
                                     Text("Cancel")))
        co_return nullptr;
    Get().m_accounts.push_back({NewGuid(), NewGuid()});
    co_return Use(int(Get().m_accounts.size()) - 1);
}
