#include "platform/NativeMgr.h"

#include <fmt/format.h>

#include <csignal>

#include "engine/core/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"

namespace {
struct NativeDesktop : INative {
    void Toast(std::string msg) override { ShowNativeToast(std::move(msg)); }
    std::string GetAppVersion() override { return Build::VersionWithNumber(); }
    void InitUmeng(const std::string& channelVersion) override { LogInfo("initUmeng: " + channelVersion); }
    Task<bool> ShowDialog(std::string title, std::string content, std::string ok,
                          std::string cancel) override {
        return NativeDialog::Show(std::move(title), std::move(content), std::move(ok), std::move(cancel));
    }
    bool SupportsInsideAppReview() override { return false; }
    void RequestReview() override {}
    bool IsTFVersion() override { return false; }

    void PrintMemoryUsage() override {
        LogInfo(fmt::format("the game uses {} MB of the device's {} MB", Device::UsedMegabytes(),
                            Device::MemoryMegabytes()));
    }
    void NativeOSCrash() override { std::raise(SIGSEGV); }
};
}  // namespace

INative& NativeMgr::Ins() {
    static NativeDesktop device;  // it has no state
    return device;
}
