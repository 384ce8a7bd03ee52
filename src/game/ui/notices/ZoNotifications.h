#pragma once
#include "core/app/FablecrestAppConfig.h"

/// Whether the device may send reminders while the player is elsewhere.
struct ZoNotifications {
    static constexpr bool isFeatureEnabled = FablecrestAppConfig::LOCAL_NOTIFICATIONS_ENABLED;
    static bool isLocalNotificationsOn();
    static bool isPermissionGranted();
    /// If it is now on, asks for the device's permission.
    static void ToggleLocalNotifications();
    /// Players who had switched them on or off with an earlier provider are registered here, once.
    static void OnLaunch();

    /// Schedules reminders of what the player might miss.
    static void ScheduleNotifications();
    static void ClearAllNotifications();
};
