#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "services/policy/DataPolicyPeers.h"

ENUM(ZoPlatform, UNKNOWN, EDITOR, IOS, ANDROID, AMAZON)
ENUM(ZoEnvironment, UNKNWON, DEVELOPMENT, TEST, STAGING, PRODUCTION)
ENUM(ZoMode, DEBUG, PRODUCTION, PRODUCTION_DEBUG)

struct ZoAppConfig {
    std::string ZoAppID;
    ZoMode Mode = ZoMode::PRODUCTION;
    DataPolicyPeers DataPolicy;
};

/// The core of the service framework. It is ready once its first services have booted and the player has been
/// asked about their data; then it dispatches "zoapp-init-complete".
class ZoApp {
public:
    /// Throws without an app id. Once it is ready, later calls only announce it again.
    static void Init(const ZoAppConfig& config);
    static bool Initialized();

    // From the context "ctx/coreapp"; these throw until it is written.
    static ZoEnvironment Environment();
    static ZoPlatform Platform();
    static ZoMode RunMode();
    static std::string AppID();
    static std::string AppVersion();
    static std::string PlatformStr();
    static std::string EnvironmentStr();
    static std::string BundleID();
    static int AppBuildNumber();

private:
    static void FinishWhenReady();
};
