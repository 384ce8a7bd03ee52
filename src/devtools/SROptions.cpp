#include "devtools/SROptions.h"

#include "core/services/ServiceLocator.h"
#include "devtools/ConsoleCommands.h"
#include "engine/files/Preferences.h"
#include "save/store/IPersistencyService.h"
#include "server/client/RequestManager.h"

namespace {
constexpr const char* k_readConfFiles = "IsReadConfFilesFromCheatingTool";
}

void SROptions::InitConsole() {
    if (!ConsoleCommands::Exists()) Node::Create("Commonds")->AddComponent<ConsoleCommands>();
}

bool SROptions::IsReadConfFilesFromPersistentDataPath() {
    return Preferences::GetText(k_readConfFiles) == "True";
}
void SROptions::SetReadConfFilesFromPersistentDataPath(bool on) {
    Preferences::SetText(k_readConfFiles, on ? "True" : "False");
}
bool SROptions::UseUnreachableServer() {
    return S().m_serverInited && Preferences::GetInt("DEBUG_UseGoogleServer") == 1;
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
    return store && store->GetBool("DEBUG_AddSuffix2TestEvent") ? store->GetString("DEBUG_SuffixTestEvent")
                                                                : "";
}
