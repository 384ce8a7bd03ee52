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

/// The services that the whole game uses, and their boot. A getter throws `ZoException` until its service
/// exists.
struct ZoServices {
    static constexpr const char* LowMemoryUseUnity = "LOW_MEMORY_USE_UNITY";  // the player's choice, stored

    static IPersistencyService& GetDB();
    static IUserService& GetUserService();
    static IAnalyticsService& GetAnalytics();
    static IGDPRClientService& GetGDPRService();
    static IAdvertising& GetAds();
    static IGameBackendService& GetGameBackendService();
    static IPushNotification& GetPushNotification();
    static IGameStatsService& GetGameStatsService();
    static IPingService& GetPingService();
    static ITimerService& GetTimerService();

    /// Unix seconds by the server's clock, or by the device's until the two have been compared.
    static int64_t Now();

    // ---- In the game: core/start/ZoServices_Boot.cpp ----

    /// Boots all services in two stages, one service per frame. The second begins once the player has been
    /// asked about their data.
    static Task<> Init();
    static bool IsReady();

    /// Deletes the player's data from this device.
    static Task<> OnDeleteDataFromDevice();

    // ---- On the floor above the game: commerce/offers/BundleService.cpp ----
    static IBundleService& GetBundleService();
};
