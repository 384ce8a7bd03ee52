#include "core/app/SROptions.h"

#include "core/services/ServiceLocator.h"
#include "engine/files/Preferences.h"
#include "foundation/logging/PlatformNativeLogger.h"
#include "save/store/IPersistencyService.h"
#include "server/client/RequestManager.h"

namespace {
constexpr const char *k_readConfFiles = "IsReadConfFilesFromCheatingTool",
                     *k_unreachable = "DEBUG_UseGoogleServer", *k_servicesLog = "DEBUG_ServicesLog";
}

bool SROptions::IsReadConfFilesFromPersistentDataPath() {
    return Preferences::GetText(k_readConfFiles) == "True";
}
void SROptions::SetReadConfFilesFromPersistentDataPath(bool on) {
    Preferences::SetText(k_readConfFiles, on ? "True" : "False");
}
bool SROptions::IsServicesLogOn() {
    return Preferences::GetInt(k_servicesLog) == 1;
}
void SROptions::SetServicesLog(bool on) {
    Preferences::SetInt(k_servicesLog, on);
    Preferences::SaveSoon();
    ZoLogger& log = ZoLogger::GetInstance();
    auto writer = log.GetPlugin<PlatformNativeLoggerPlugin>();
    if (on && !writer) log.AddPlugin(Make<PlatformNativeLoggerPlugin>());
    if (!on && writer) log.RemovePlugin(writer);
}
bool SROptions::UseUnreachableServer() {
    return S().m_serverInited && Preferences::GetInt(k_unreachable) == 1;
}
bool SROptions::SetUnreachableServer(bool on) {
    if (!S().m_serverInited) return false;
    Preferences::SetInt(k_unreachable, on);
    return Preferences::Save();
}
bool SROptions::InitServerTest() {
    S().m_serverInited = true;
    return UseUnreachableServer();
}

void SROptions::SetNetworkLag(bool on) {
    NetworkLag = on;
    RequestManager::Instance().DelayTime = on ? NetWorkLagTime : -1;
}

std::string SROptions::TestEventSuffix() {
    auto* store = ServiceLocator::Instance().TryGetService<IPersistencyService>();
    return store && store->GetBool(k_addsEventSuffix) ? store->GetString(k_eventSuffix) : "";
}
