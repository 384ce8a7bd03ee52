#include "platform/Register.h"

#include "engine/platform/DeveloperPanel.h"
#include "platform/Component_NGUI_ModalRateApp.h"
#include "platform/NativeMgr.h"

void RegisterGamePlatform() {
    RegisterComponent<Component_NGUI_ModalRateApp>();
    DeveloperPanel::Add("原生测试", {DeveloperOption("NativeCrashTest", "应用崩溃", [] {
                                         NativeMgr::Ins().NativeOSCrash();
                                     }).EndsPlay()});
}
