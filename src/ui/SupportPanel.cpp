#include "ui/SupportPanel.h"

#include "account/IUserService.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Waits.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "platform/NativeMgr.h"

void SupportPanel::Describe(Fields<SupportPanel>& fields) {
    using T = SupportPanel;
    fields.Require("uid", &T::uid)
        .Require("supportBtn", &T::supportBtn)
        .Require("supportPanel", &T::supportPanel);
    fields.Require("uploadBtn", &T::uploadBtn).Add("seconds", &T::seconds);
    fields.Handler("showPanel", &T::showPanel).Handler("ClosePanel", &T::ClosePanel);
    fields.Handler("SendLogMessage", &T::SendLogMessage);
}

Task<> SupportPanel::WaitForTrouble() {
    co_await Delay(seconds, GetDestroyToken());
    Show(supportBtn, true);
    Show(uid, true);
}

void SupportPanel::SendLogMessage() {
    auto* user = ServiceLocator::Instance().TryGetService<IUserService>();
    std::string id = user ? user->GetUserID() : "";
    SetText(uid, "uid:" + id);
    Device::CopyToClipboard(id);
    CrashReports::Custom("UserUpload", "userUpload", StackText());
    NativeMgr::Toast("upload success");
}
