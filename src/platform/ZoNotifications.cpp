#include "platform/ZoNotifications.h"

#include "core/services/ZoServices.h"
#include "platform/PushNotificationService.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_key = "local_notif_toggle";
}

bool ZoNotifications::isLocalNotificationsOn() {
    return ZoServices::GetDB().GetBool(k_key, false);
}
bool ZoNotifications::isPermissionGranted() {
    return ZoServices::GetPushNotification().HasPermission();
}

void ZoNotifications::ToggleLocalNotifications() {
    if (!isFeatureEnabled) return;
    ZoServices::GetDB().SetBool(k_key, !isLocalNotificationsOn(), true);
    if (isLocalNotificationsOn()) ZoServices::GetPushNotification().Register();
}
