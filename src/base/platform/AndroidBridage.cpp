#include "platform/AndroidBridage.h"

#include "core/app/Deployment.h"
#include "core/app/SROptions.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "server/client/GameServer.h"

AndroidBridage& AndroidBridage::Ins() {
    struct Holder {
        Shared<AndroidBridage> instance;
    };
    auto& instance = Static<Holder>().instance;
    if (!instance) {
        instance = Make<AndroidBridage>();
        instance->LoadConfig().Forget();
    }
    return *instance;
}

Task<> AndroidBridage::LoadConfig() {
    co_await DeveloperSwitches::Load();
    LogInfo("ReceiveFromGameHelper======True");
    ConfigLoaded = true;
    LogInfo("ConfigLoaded True");
    LoadConfigComplete.CallEach("the notice of the developer's switches");
    LoadConfigComplete.Clear();
}

void AndroidBridage::Regist(const Callback<void()>& action) {
    LogInfo("AndroidBridage Regist");
    ConfigLoaded ? action() : LoadConfigComplete.Add(action);
}

void AndroidBridage::ShowPrivate() {
    Device::OpenAddress(GameServer::AddressOf(Deployment::Get().privacyPage));
}
void AndroidBridage::EnableFBTest() {
    CrashReports::Custom("FBTest", "a report under test", "");
}

void AndroidBridage::TryLoadDebugInfo() {
    std::string path = Files::Join(Places::Data(), "Debug.json");
    if (!Files::Exists(path)) return;
    try {
        std::string address = Json::Parse(Files::Read(path))["ServerURL"].AsText();
        if (!address.starts_with("http://") && !address.starts_with("https://"))
            throw FormatError("ServerURL isn't a web address");
        GameDebugHelper::S().Debug_Server_Url = address;
    } catch (const std::exception& error) {
        LogError("Debug.json: " + std::string(error.what()));
    }
}
