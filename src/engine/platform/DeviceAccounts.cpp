#include "engine/platform/DeviceAccounts.h"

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
std::string FileName() {
    return Files::Join(Places::Data(), "accounts");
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

DeviceAccounts& DeviceAccounts::Get() {
    DeviceAccounts& all = Static<DeviceAccounts>();
    if (all.m_isRead) return all;
    if (Files::Exists(FileName())) {
        auto read = FromJsonText<DeviceAccounts>(Files::Read(FileName()));
        if (!read) throw InvalidOperation("the accounts of this device can't be read");  // never replace them
        all = *read;
    } else {
        all.m_accounts = {{Device::Id(), NewGuid()}};
        all.m_current = 0;
        all.Save();
    }
    all.m_isRead = true;
    return all;
}

void DeviceAccounts::Save() {
    m_isRead = false;  // who can't be written is nobody
    Files::Replace(FileName(), ToJson(*this).Text(), 0600);
    m_isRead = true;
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
