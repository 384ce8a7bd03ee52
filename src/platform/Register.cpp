#include "platform/Register.h"

#include "engine/platform/DeveloperPanel.h"
#include "platform/NativeMgr.h"

void RegisterGamePlatform() {
    DeveloperPanel::Add("原生测试", {DeveloperOption("NativeCrashTest", "应用崩溃", [] {
                                         NativeMgr::Ins().NativeOSCrash();
                                     }).EndsPlay()});
}
