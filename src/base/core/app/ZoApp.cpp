#include "core/app/ZoApp.h"

#include <cctype>

#include "account/UserService.h"
#include "core/app/Context.h"
#include "core/app/ZoAppVersionTracker.h"
#include "core/services/EventDispatcher.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoException.h"
#include "engine/platform/Device.h"
#include "foundation/logging/LoggerManager.h"
#include "foundation/logging/ZoLogger.h"
#include "platform/AndroidBridage.h"
#include "save/store/PersistencyService.h"
#include "services/analytics/AnalyticsService.h"
#include "services/analytics/AttributionAdapter.h"
#include "services/analytics/PellanorAnalytics.h"
#include "services/analytics/QuillAnalyticsAdapter.h"
#include "services/policy/GDPRClientService.h"

namespace {
constexpr const char* k_context = "ctx/coreapp";

struct State : Object {
    bool isUp = false, isStarted = false, isPlayerAsked = false;
};
struct Holder {
    Shared<State> state = Make<State>();
};
State& Get() {
    return *Static<Holder>().state;
}

LogWriter Logger() {
    return ZoLogger::GetLogWriter("ZoApp");
}

Json Read(const std::string& key) {
    if (!Context::HasContext(k_context)) {
        std::string name = "CoreAppConsts.Context.KEY__";
        for (char letter : key) name += char(std::toupper(letter));
        throw ZoException(ZoException::k_contextNotSet, name, &typeid(ZoApp));
    }
    return Context::GetData(k_context, key);
}

void WriteContext(const ZoAppConfig& config) {
    auto put = [](const char* key, Json value) { Context::PutData(k_context, key, std::move(value)); };
    put("SDKVersion", "0.6.6");
    put("zoappid", config.ZoAppID);
    put("platform", int(ZoPlatform::ANDROID));
    put("platformstr", "android");
    put("environment", int(ZoEnvironment::PRODUCTION));
    put("environmentstr", "production");
    put("apprunmode", int(config.Mode));
    put("bundleid", "PACKAGE NAME");
    put("bundleversion", Build::Version());
    put("bundlebuildnumber", 1);
}
}  // namespace

void ZoApp::Init(const ZoAppConfig& config) {
    State& state = Get();
    if (state.isUp) {
        AnalyticsUtils::Debug2ServerTimeStamp(
            "Orvelle Core App already initialized, skipping init this request!!!");
    } else {
        if (config.ZoAppID.empty()) throw ZoException(ZoException::k_notConfigured, "ZoApp", &typeid(ZoApp));
        EventDispatcher::AddEventListener("gdpr-boot-complete",
                                          {&state,
                                           [&state](std::string, EventDispatcher::Payload) {
                                               state.isPlayerAsked = true;
                                               FinishWhenReady();
                                           }},
                                          true);
        Logger().Info("Creating CoreApp context.");
        WriteContext(config);
        Logger().Info("Updating necessary Core SDK contexts.");
        Context::PutData("AnalyticsService", "Environment", int(ZoEnvironment::PRODUCTION));
        AnalyticsUtils::Debug2ServerTimeStamp("Starting core frameworks... [True]");
        std::vector<Shared<AbstractAnalyticsAdapter>> adapters = {Make<PellanorAnalytics>(),
                                                                  Make<AttributionAdapter>()};
        if (AndroidBridage::Ins().GetCollectEvents()) adapters.push_back(Make<QuillAnalyticsAdapter>());
        AnalyticsUtils::Debug2ServerTimeStamp("before LoadServices");
        ServiceLocator::LoadServicesCoroutine(
            {ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()),
             ServiceLocator::Of<IUserService>(Make<UserService>()),
             ServiceLocator::Of<IAnalyticsService>(Make<AnalyticsService>(std::move(adapters))),
             ServiceLocator::Of<IGDPRClientService>(Make<GDPRClientService>(config.DataPolicy))})
            .Forget();
        AnalyticsUtils::Debug2ServerTimeStamp("after LoadServices");
    }
    state.isStarted = true;
    FinishWhenReady();
}

void ZoApp::FinishWhenReady() {
    State& state = Get();
    if (!state.isStarted || !state.isPlayerAsked) return;
    Logger().Log(LogWriter::Level::Custom,
                 "GDPR boot complete event received... continuing to initialize the Orvelle Core App...",
                 ZoLogger::COLOR__YELLOW);
    if (Context::GetData(k_context, "versiontrackingenabled").AsText() == "true")
        ZoAppVersionTracker::Track();
    state.isUp = true;
    AnalyticsUtils::Debug2ServerTimeStamp(
        "Starting initialization Orvelle Core App ended successfully! =============================");
    EventDispatcher::DispatchEvent("zoapp-init-complete");
}

bool ZoApp::Initialized() {
    return Get().isUp;
}
ZoEnvironment ZoApp::Environment() {
    return ZoEnvironment(Read("environment").AsInt());
}
ZoPlatform ZoApp::Platform() {
    return ZoPlatform(Read("platform").AsInt());
}
ZoMode ZoApp::RunMode() {
    return ZoMode(Read("apprunmode").AsInt());
}
std::string ZoApp::AppID() {
    return Read("zoappid").AsText();
}
std::string ZoApp::AppVersion() {
    return Read("bundleversion").AsText();
}
std::string ZoApp::PlatformStr() {
    return Read("platformstr").AsText();
}
std::string ZoApp::EnvironmentStr() {
    return Read("environmentstr").AsText();
}
std::string ZoApp::BundleID() {
    return Read("bundleid").AsText();
}
int ZoApp::AppBuildNumber() {
    return int(Read("bundlebuildnumber").AsInt(-1));
}
