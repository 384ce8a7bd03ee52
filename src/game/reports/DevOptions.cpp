#include "ads/NativeDialogAds.h"
#include "ads/ReRir.h"
#include "ads/VideoHelper.h"
#include "commerce/BillingData.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/app/ZoUtils.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/Reminders.h"
#include "engine/text/Localization.h"
#include "loot/Currencies.h"
#include "platform/NativeMgr.h"
#include "popups/ToastMgr.h"
#include "reports/Register.h"
#include "services/ZoAnalyticsHelper.h"
#include "text/LocalizeUpdater.h"
#include "ui/notices/NoticeHelper.h"

namespace {
void ShowRewardedVideo() {
    ReRir::ShowRewardedVideo("test_video", [](bool isRewarded) {
        if (!isRewarded) return;
        NativeMgr::Toast("测试广告结束");
        LogInfo("测试广告结束,可以获得奖励");
    });
}
void PlayHouseVideo() {
    Ref<VideoHelper> screen = VideoHelper::Ins();
    if (!screen) return;
    screen->PlayVideo([](bool isSuccess) { ToastMgr::Toast("播放自定义视频完成" + ToText(isSuccess)); });
}
Task<> AskOnTheDevice() {
    bool yes = co_await NativeDialog::Show("测试", "测试信息", "确定", "取消");
    LogInfo(yes ? "Yes button pressed" : "No button pressed");
}
/// As if a pack was bought whose payment left no papers.
void TrySendAnalyticsPay() {
    BillingData payment;
    payment.CURRENCY = "CNY";
    payment.REVENUE = 3000;
    ZoAnalyticsHelper::SendRevenueEvent(PremiumCurrencyPackDefinition::Find("premium_land"), payment);
}
}  // namespace

void AddServiceOptions() {
    DeveloperPanel::Add(
        "测试",
        {{"TestVideoAds", "测试广告播放", &ShowRewardedVideo},
         {"UseTestAdsPlugin", "切换到测试广告模式", [] { ReRir::ReplaceService(Make<NativeDialogAds>()); }},
         {"PlayCustomVideo", "播放自定义视频", &PlayHouseVideo},
         {"ShowNoticeURL", "显示网页公告", &NoticeHelper::ShowNotice},
         {"GotoShop", "跳转应用商店", [] { ZoUtils::OpenFablecrestStorePage(); }},
         {"ShowDialog", "原生对话框", [] { return AskOnTheDevice(); }},
         {"ShowLocalPush", "10s后执行本地通知",
          [] { Reminders::Add("测试信息", (Time::UtcTicks() - Time::k_unixEpochTicks) / 10'000'000 + 10); }},
         {"TestClearI2Language", "清空选中的本地化语言", &Localization::ForgetLanguage},
         {"TestGetDeviceLanguage", "获取当前系统语言",
          [] { ToastMgr::Toast("系统语言:" + EnumText(Device::Language())); }}});
    DeveloperPanel::Add(
        "远端配置测试",
        {{"TestI2update", "本地化文字更新",
          [] { LocalizeUpdater::CheckUpdateAndLoad(std::to_string(GlobalDefine::Get().hardVersionCode)); }},
         {"UpdateRemoteApplicationSettings", "游戏通用配置更新",
          [] { return Game::UpdateRemoteApplicationSettings(); }}});
    DeveloperPanel::Add("分析", {{"TrySendAnalyticsPay", "分析_支付", &TrySendAnalyticsPay}});
    DeveloperPanel::Add("跳过广告",
                        {{"CurrencyAds", "铜币", [] {
                              return Game::IsLoaded() ? Currencies::GetCurrencyAmount(CurrencyID::Copper) : 0;
                          }}});
    DeveloperPanel::Add("BUG_广告",
                        {{"TEST_ADMOD_FAIL", "触发admob广告播放失败", Field<&SROptions::TEST_ADMOD_FAIL>}});
    DeveloperPanel::Add("开发测试_广告",
                        {{"UseDefaultAds", "默认广告插件生效", Field<&SROptions::UseDefaultAds>}});
}
