#pragma once
#include "core/app/FablecrestAppConfig.h"

/// Whether the device may remind the player of the game while he is elsewhere.
struct ZoNotifications {
    static constexpr bool isFeatureEnabled = FablecrestAppConfig::LOCAL_NOTIFICATIONS_ENABLED;
    static bool isLocalNotificationsOn();
    static bool isPermissionGranted();
    /// Asks the device for its permission when it is on now.
    static void ToggleLocalNotifications();
    /// Who had switched them on or off with an earlier provider is registered with the present one, once.
    static void OnLaunch();

    /// What the player may miss from now on.
    static void ScheduleNotifications();
    static void ClearAllNotifications();
};
