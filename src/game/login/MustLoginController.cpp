#include "login/MustLoginController.h"

#include "account/AuthMgr.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "login/ChannelHelper.h"
#include "platform/NativeMgr.h"
#include "platform/sdk/IHalyardCombine.h"

namespace {
using Answer = ILoginController::Answer;

Answer MayPlayNow() {
    IHalyardCombine& sdk = HalyardBridge::Instance();
    if (!sdk.IsSupportAntiAddiction()) return Answer::Enter;
    sdk.SetAntiAddictionDurationLimit(
        {.OnDurationLimitCallback = +[] { ChannelHelper::Instance().TriggerSessionTimeout(); }});
    AntiAddictionInfo info = sdk.QueryAntiAddictionInfo();
    LogInfo("QueryAntiAddictionInfo:" + info.Text());
    if (info.isVerifySuccess) return Answer::Enter;
    LogError("info.state = " + std::to_string(info.state));
    bool isTooLate = info.state == int(AntiAddictionState::PERIOD_RESTRICT) ||
                     info.state == int(AntiAddictionState::DURATION_LIMIT);
    return isTooLate ? Answer::Stay : Answer::TellName;
}
}  // namespace

Task<Answer> DefaultLoginController::CanEnterGame() {
    co_return AuthMgr::Instance().IsLogin() ? Answer::Enter : Answer::Stay;
}

Task<Answer> MustLoginController::CanEnterGame() {
    if (AuthMgr::Instance().IsLogin()) co_return MayPlayNow();
    bool wantsTo = co_await NativeMgr::Ins().ShowDialog(
        Localization::Get("Misc/Note_Title"), Localization::Get("Misc/Login_Needed"),
        Localization::Get("Misc/Login_GoThere"), Localization::Get("Script/Button_Cancel"));
    co_return wantsTo ? Answer::SignIn : Answer::Stay;
}
