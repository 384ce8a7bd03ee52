#pragma once
#include <optional>

#include "data/BeingEnums.h"
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "foundation/TimeStamp.h"
#include "foundation/Timer.h"
#include "objects/merge/ISavedPart.h"

class Component_DragonSleepControl;
class Component_ProgressMeter;
class Component_ProgressMeterRider;
class DrawnObject;
class Monster;
class ParticleSystem;

/// A house in which dragons sleep, one after another, until they are rested, and sit when there are too many
/// outside. Their sleep goes on while the game is closed. The house only knows their guids: the dragons
/// themselves are in `Monster::S().InActiveMonsters`.
class Component_MonsterHome : public Component, public ISavedPart {
public:
    void Awake() override;
    void Start() override;
    void Update() override;

    // ---- In and out ----
    void EnterHome(Ref<Monster> dragon, MonsterStateID reason, bool loadedFromSave);
    /// While a save is loaded, the dragon is off the board already.
    void EnterHome(uint64_t guid, MonsterStateID reason, bool loadedFromSave);
    /// Even in the middle of its sleep.
    Ref<Monster> ExitHomeForce(uint64_t guid);
    Ref<Monster> EjectRelaxerByGuid(uint64_t guid);
    void Tapped() { EjectARelaxer(true); }
    /// Without resting them. Returns how many there were.
    int EjectAllMonstersWithoutRest();

    // ---- Waking ----
    int WakeAllSleepers();
    /// Dragons that only sit inside queue up behind the sleepers. Returns how many did.
    int SendRelaxersToSleep();
    Ref<Monster> ForceWakeUpDragon(uint64_t guid);
    static void Application_UnSuspended();

    // ---- A film that wakes the strongest sleeper (Component_MonsterHome_Films.cpp) ----
    /// Only one home at a time offers it.
    static void UpdateMonsterHomeRewardedVideoOverlay();
    uint64_t GetBestMonster() const;  // 0 without one
    void WatchRewardedVideoConfirmed();

    /// The home that shows its `Component_DragonSleepControl`; none until first needed.
    static Ref<Component_MonsterHome>& FocusedHome() { return SceneStatic<Focus>().home; }

    float SecondsSlept() const;  // slept by the current sleeper
    float GetSleepSecondsLeftForAllOccupants() const;
    const List<uint64_t>& Sleepers() const { return SleepersGUID; }
    const List<uint64_t>& Relaxers() const { return RelaxersGUID; }

    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;
    static void Describe(Fields<Component_MonsterHome>& fields);

private:
    static constexpr int k_BONUS_WORK_CAPACITY_WHEN_PAYING_TO_WAKE = 100,
                         k_BONUS_WORK_CAPACITY_CAP_PER_DRAGON = 15,
                         k_NEW_PLAYER_BONUS_OVERALL_WORK_CAPACITY = 35,
                         k_NEW_PLAYER_BONUS_ENDS_AT_DRAGON_POWER = 10;

    struct Focus {
        Ref<Component_MonsterHome> home;
    };
    void EjectARelaxer(bool tryShout);
    List<Ref<Monster>> Wake_N_Sleepers(int count, int bonusEnergy);
    /// Lets out those whose sleep ended while the home wasn't updated.
    void CheckForAppointmentProgress();
    bool IsWorthAFilm() const;
    float SleepSeconds() const;
    /// For when no dragon is awake. Returns whether a tip is shown.
    bool ShowSleepGameTips() const;
    Ref<Monster> ExitHome(uint64_t guid);
    void Update_Sleepers();
    void TrySetNextSleeper(int secondsAsleep = 0);
    void SleeperDone();
    void SpedUp_WakeAllDragons();
    bool FromSleep2Relax(uint64_t guid);
    void UpdateProgressMeterPresence();
    void UpdateProgressMeterTexts();
    void UpdateParticles();
    void PlayDoorSound(const char* sound);
    void WakeBestMonster();

    // ---- For gems ----
    int GetSpeedUpCost() const;
    void Event_SpeedUpClicked();
    void Event_SpeedUpConfirmed();
    static int CalculateBonusWorkCapacityPerDragonForPurchaseWakeAll(int forNumDragons);
    static int GetNewPlayerBonusEnergyForSingleDragon();

    Ref<DrawnObject> m_drawnObject;
    Ref<Node> m_doorLocator, m_chimneyLocator;
    List<uint64_t> SleepersGUID;  // in order of arrival; the first one sleeps
    List<uint64_t> RelaxersGUID;
    uint64_t currentSleeperGuid = 0;  // 0 while nobody sleeps
    std::optional<TimeStamp> sleepAppointmentFinishTime;
    Timer m_ellipsisTimer{1.4f};
    int m_ellispisCount = 0;
    Ref<Component_ProgressMeter> m_progressMeter;
    Ref<Component_ProgressMeterRider> m_progressMeterRider;
    bool m_spedUp = false;
    int m_agreedUponSpeedUpCost = 1;
    Ref<Component_DragonSleepControl> m_sleepControl;
    Ref<Node> m_zzzParticles, m_chimneySmoke;
    bool m_playedEnterExitSoundThisFrame = false;
    bool inited = false;
};
