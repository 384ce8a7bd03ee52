#include "ui/SupportPanel.h"

#include "account/AuthMgr.h"
#include "engine/core/Waits.h"
#include "engine/platform/Device.h"
#include "platform/NativeMgr.h"
#include "save/support/Logger.h"

void SupportPanel::Describe(Fields<SupportPanel>& fields) {
    using T = SupportPanel;
    fields.Require<&T::uid>().Require<&T::supportBtn>().Require<&T::supportPanel>();
    fields.Require<&T::uploadBtn>().Add<&T::seconds>();
    fields.Handler<&T::showPanel>().Handler<&T::ClosePanel>();
    fields.Handler<&T::SendLogMessage>();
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
