#include "account/login/MustLoginController.h"

#include "account/AuthMgr.h"
#include "account/ChannelHelper.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "platform/NativeMgr.h"
#include "platform/sdk/IHalyardCombine.h"

namespace {
bool HasTimeLeft() {
    IHalyardCombine& sdk = HalyardBridge::Instance();
    if (!sdk.IsSupportAntiAddiction()) return true;
    sdk.SetAntiAddictionDurationLimit(
        {.OnDurationLimitCallback = +[] { ChannelHelper::Instance().TriggerSessionTimeout(); }});
    AntiAddictionInfo info = sdk.QueryAntiAddictionInfo();
    LogInfo("QueryAntiAddictionInfo:" + info.Text());
    if (!info.isVerifySuccess) LogError("info.state = " + std::to_string(info.state));
    return info.isVerifySuccess;
}
}  // namespace

Task<MustLoginController::Answer> MustLoginController::CanEnterGame() {
    if (AuthMgr::Instance().IsLogin()) co_return HasTimeLeft() ? Answer::Enter : Answer::Stay;
    bool wantsTo = co_await NativeMgr::Ins().ShowDialog(
        Localization::Get("Misc/Note_Title"), Localization::Get("Misc/Login_Needed"),
        Localization::Get("Misc/Login_GoThere"), Localization::Get("Script/Button_Cancel"));
    co_return wantsTo ? Answer::SignIn : Answer::Stay;
}
