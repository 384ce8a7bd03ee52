#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Static.h"
#include "objects/merge/ISavedPart.h"
#include "popups/ModalDialogDefinition.h"

class Component_ProgressMeter;
class DrawnObject;

/// An offer to wake the camp's dragons earlier, for a while.
struct ZoAlarmClock {
    const char* id;                         // also its id in the store
    int sleepReduction, timeout, discount;  // percent, seconds, percent
};

/// Players who have won many of the camp's stars find alarm clocks on the board. Each one they buy shortens
/// the sleep of all dragons.
struct ZoAlarmClockManager {
    static constexpr const char *k_bonus = "Alarm_Bonus_0", *k_bought = "Alarm_Bonus_1";
    static constexpr ZoAlarmClock alarmClocks[] = {
        {"alarm_bonus_1", 15, 1800, 75}, {"alarm_bonus_2", 15, 7200, 25}, {"alarm_bonus_3", 15, 86400, 0}};
    static constexpr int starGoals[] = {10, 15, 22, 40, 55, 70, 125, 135, 145};

    struct Statics {
        std::set<std::string> purchasedAlarmIds;
        std::set<int> spawnedStarGoals;  // those of the above that are done
        int totalSleepReduction = 0;     // percent
        bool areOffered = false;         // since the player entered the camp
    };
    static Statics& S() { return Static<Statics>(); }
    static int GetSleepReduction() { return S().totalSleepReduction; }

    /// The star goals that now bring a clock, given the number of stars and of clocks on the board.
    static std::vector<int> GoalsToAward(int stars, int bonusesPresent);
    static void OnStarCountUpdated();
    static void OnEnterHome();
    static void OnPurchaseAlarm(const std::string& storeId);
    static void OnAlarmsMerge();
    static const ZoAlarmClock* GetNextAlarmClock();  // none if all are bought or on the board
    static const ZoAlarmClock* GetAlarmClockWithId(std::string_view id);
    static void Register();
};

/// On a clock on the board: its offer, and how long that lasts.
class Component_AlarmBonus : public Component, public ISavedPart {
public:
    const ZoAlarmClock* alarmClock = nullptr;
    float GetTimeRemaining() const;
    void OpenOffer();
    std::string Guid() const;  // of its object

    void Update() override;
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

private:
    void Init(const ZoAlarmClock& clock);

    int64_t startingTime = 0;  // by the device's clock, in steps of 100 ns since the year 1
    Ref<Component_ProgressMeter> _meter;
    float _previousTimeRemaining = -1;
};

/// On the object that bought clocks merge into.
class Component_AlarmBonus_Merged : public Component {
public:
    void Start() override;
};

/// The offer to buy a clock; `Modal_TimedBonus` shows it.
class TimedBonusDefinition : public ModalDialogDefinition {
public:
    TimedBonusDefinition(const ZoAlarmClock& clock, std::string object, float secondsLeft)
        : ModalDialogDefinition("ModalTimedBonus"),
          Clock(&clock),
          Object(std::move(object)),
          SecondsLeft(secondsLeft) {}
    const ZoAlarmClock* Clock;
    std::string Object;  // the guid of the clock on the board
    float SecondsLeft;
};
