#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Task.h"

struct IAdvertising;
struct IAnalyticsService;
struct IBundleService;
struct IGDPRClientService;
struct IGameBackendService;
struct IGameStatsService;
struct IPersistencyService;
struct IPingService;
struct IPushNotification;
struct ITimerService;
struct IUserService;

/// The services that the whole game uses, and their boot. Each getter throws `ZoException` until its service
/// is there.
struct ZoServices {
    static constexpr const char* LowMemoryUseUnity = "LOW_MEMORY_USE_UNITY";  // the player's wish, stored

    static IPersistencyService& GetDB();
    static IUserService& GetUserService();
    static IAnalyticsService& GetAnalytics();
    static IGDPRClientService& GetGDPRService();
    static IBundleService& GetBundleService();
    static IAdvertising& GetAds();
    static IGameBackendService& GetGameBackendService();
    static IPushNotification& GetPushNotification();
    static IGameStatsService& GetGameStatsService();
    static IPingService& GetPingService();
    static ITimerService& GetTimerService();

    /// Unix seconds by the server's clock, or the device's until they were compared.
    static int64_t Now();

    // ---- In the game: core/start/ZoServices_Boot.cpp ----

    /// Boots all services in two stages, one service a frame. The second begins once the player has been
    /// asked about their data.
    static Task<> Init();
    static bool IsReady();

    /// Deletes what this device keeps of the player.
    static Task<> OnDeleteDataFromDevice();
};
