#include "devtools/SROptions.h"

#include "core/services/ServiceLocator.h"
#include "engine/files/Preferences.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_readConfFiles = "IsReadConfFilesFromCheatingTool";
}

bool SROptions::IsReadConfFilesFromPersistentDataPath() {
    return Preferences::GetText(k_readConfFiles) == "True";
}
void SROptions::SetReadConfFilesFromPersistentDataPath(bool on) {
    Preferences::SetText(k_readConfFiles, on ? "True" : "False");
}
bool SROptions::UseGoogleServer() {
    return Preferences::GetInt("DEBUG_UseGoogleServer") == 1;
}

std::string SROptions::TestEventSuffix() {
    ServiceLocator& services = ServiceLocator::Instance();
    if (!services.HasService<IPersistencyService>()) return {};
    auto& store = services.GetService<IPersistencyService>();
    return store.GetBool("DEBUG_AddSuffix2TestEvent") ? store.GetString("DEBUG_SuffixTestEvent") : "";
}
