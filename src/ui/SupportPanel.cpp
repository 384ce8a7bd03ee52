#include "ui/SupportPanel.h"

#include "account/AuthMgr.h"
#include "engine/core/Waits.h"
#include "engine/platform/Device.h"
#include "platform/NativeMgr.h"
#include "save/support/Logger.h"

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
    std::string id = AuthMgr::Instance().GetUserId();
    SetText(uid, "uid:" + id);
    Device::CopyToClipboard(id);
    SetUsable(uploadBtn, false);
    Logger::UploadException("UserUpload", "userUpload", true,
                            {this, [this](std::string error) {
                                 SetUsable(uploadBtn, true);
                                 NativeMgr::Toast(error.empty() ? "upload success" : "error:" + error);
                             }});
}
