#include "ui/notices/ZoNotifications.h"

#include <algorithm>

#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/platform/Reminders.h"
#include "level/AlarmClocks.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "platform/PushNotificationService.h"
#include "save/records/LevelRecords.h"
#include "save/store/IPersistencyService.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char *k_key = "local_notif_toggle", *k_movedKey = "local_notif_migration";

void RemindWhenEnergyIsFull() {
    const auto& wallet = Currencies::S();
    int missing =
        Currencies::GetCurrencyCap(CurrencyID::Energy) - Currencies::GetCurrencyAmount(CurrencyID::Energy);
    if (missing < 1 || !wallet.s_nextEnergyTime) return;
    int64_t wait = int64_t(missing - 1) * wallet.k_energyEveryNSeconds;
    Reminders::Add(Texts::Notifications_Energy_Full(), int64_t(wallet.s_nextEnergyTime->Seconds()) + wait);
}

/// For dragons in the camp's homes, which sleep one after another.
void RemindWhenDragonsAreAwake() {
    auto camp = Level::LoadSaveFileWithID(Globals::k_homeLevelID);
    if (!camp) return;
    int64_t last = 0;
    for (const SaveData_DrawnObject& object : camp->m_drawnObjectsData) {
        const auto& home = object.m_monsterHomeComponent;
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(object.m_prefabName);
        if (!kind || !home || home->m_sleeperGuids.empty() || !home->m_sleepTimeAppointment) continue;
        float others = float(home->m_sleeperGuids.size() - 1) * kind->FloatRegister2 * 60 *
                       (1 - float(ZoAlarmClockManager::GetSleepReduction()) / 100);
        last = std::max(last, int64_t(home->m_sleepTimeAppointment->m_timestamp) + int64_t(others));
    }
    if (last > int64_t(TimeStamp().Seconds())) Reminders::Add(Texts::Notifications_Dragons_Awake(), last);
}
}  // namespace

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

void ZoNotifications::OnLaunch() {
    IPersistencyService& values = ZoServices::GetDB();
    if (!values.HasKey(k_key) || values.GetBool(k_movedKey)) return;
    LogInfo("[Notifications] Migrating user from previous provider");
    ZoServices::GetPushNotification().Register();
    values.SetBool(k_movedKey, true, true);
}

void ZoNotifications::ScheduleNotifications() {
    if (!isFeatureEnabled || !isLocalNotificationsOn() || !isPermissionGranted()) return;
    RemindWhenEnergyIsFull();
    RemindWhenDragonsAreAwake();
    auto inDays = [](int days) { return int64_t(TimeStamp(days * TimeStamp::k_SECONDS_IN_DAY).Seconds()); };
    Reminders::Add(Texts::Notifications_1Day_NoPlay(), inDays(1));
    Reminders::Add(Texts::Notifications_7Days_NoPlay(), inDays(7));
}
void ZoNotifications::ClearAllNotifications() {
    Reminders::Clear();
}
