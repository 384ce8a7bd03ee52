#include "platform/Register.h"

#include "core/app/ZoUtils.h"
#include "engine/platform/DeveloperPanel.h"
#include "platform/NativeMgr.h"

void RegisterGamePlatform() {
    DeveloperPanel::AddAction("Debug", "内存信息", [] { NativeMgr::Ins().PrintMemoryUsage(); });
    DeveloperPanel::AddAction("原生测试", "应用崩溃", [] { NativeMgr::Ins().NativeOSCrash(); });
    DeveloperPanel::AddAction("测试", "跳转应用商店", &ZoUtils::OpenFablecrestStorePage);
}
