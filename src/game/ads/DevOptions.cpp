#include "ads/NativeDialogAds.h"
#include "ads/ReRir.h"
#include "ads/Register.h"
#include "ads/VideoHelper.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/platform/DeveloperPanel.h"
#include "loot/Currencies.h"
#include "platform/NativeMgr.h"
#include "popups/ToastMgr.h"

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
}  // namespace

void AddAdOptions() {
    DeveloperPanel::Add("测试", {{"TestVideoAds", "测试广告播放", &ShowRewardedVideo},
                                 {"UseTestAdsPlugin", "切换到测试广告模式",
                                  [] { ReRir::ReplaceService(Make<NativeDialogAds>()); }},
                                 {"PlayCustomVideo", "播放自定义视频", &PlayHouseVideo}});
    DeveloperPanel::Add("跳过广告",
                        {{"CurrencyAds", "铜币", [] {
                              return Game::IsLoaded() ? Currencies::GetCurrencyAmount(CurrencyID::Copper) : 0;
                          }}});
    DeveloperPanel::Add("BUG_广告",
                        {{"TEST_ADMOD_FAIL", "触发admob广告播放失败", Field<&SROptions::TEST_ADMOD_FAIL>}});
    DeveloperPanel::Add("开发测试_广告",
                        {{"UseDefaultAds", "默认广告插件生效", Field<&SROptions::UseDefaultAds>}});
}
