#include "platform/Register.h"

#include "core/app/ZoUtils.h"
#include "engine/platform/DeveloperPanel.h"
#include "platform/NativeMgr.h"

void RegisterGamePlatform() {
    DeveloperPanel::Add("Debug",
                        {{"PrintMemoryUsage", "内存信息", [] { NativeMgr::Ins().PrintMemoryUsage(); }}});
    DeveloperPanel::Add("原生测试", {DeveloperOption("NativeCrashTest", "应用崩溃", [] {
                                         NativeMgr::Ins().NativeOSCrash();
                                     }).EndsPlay()});
    DeveloperPanel::Add("测试", {{"GotoShop", "跳转应用商店", [] { ZoUtils::OpenFablecrestStorePage(); }}});
}
