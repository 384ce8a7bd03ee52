#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Shared.h"
#include "foundation/Ranges.h"
#include "foundation/TimerData.h"

class DrawnObject;
enum class DrawnObjectLifeCycle : int;

/// An object's countdown by the wall clock: it runs on when the player leaves the level or closes the game.
/// It is a timer of the timer service, named after the object. If the object appears on dead land, the
/// countdown waits until the land is healed.
class LifeTimer : public Component {
public:
    /// Finds the object's timer, or starts one if its kind has a lifetime ("ExtraTime Range").
    void Awake() override;
    void OnDestroy() override;
    /// Only runs while something keeps it from dying.
    void Update() override { SetToDie(); }

    /// Only one countdown at a time; part of it may have passed already. Temporary ones aren't saved.
    void StartCoolDown(double seconds, bool isTemporary, double passed = 0);
    /// Lets the object die of age and leave its kind's loot, as soon as nobody holds it.
    void SetToDie();
    /// Returns the seconds that were taken off.
    int SpeedUp(double fraction);
    void SpeedUpTotal();
    /// Ends the countdown and forgets it.
    void Clear();

    /// Called whenever a countdown ends, and at once if one has already ended.
    void AddOnTimeExpired(const Callback<void()>& listener);

    bool IsExecuting() const { return timerData && timerData->Status == EnumTimerStatus::STARTED; }
    bool IsExpired() const { return timerData && timerData->Status == EnumTimerStatus::EXPIRED; }
    float TimeRemaining() const { return timerData ? float(timerData->RemainingTime) : 0; }
    /// The share of the time that is left; 0 without a countdown.
    float Value() const;
    std::string GetRunningID() const { return timerData ? timerData->ID : std::string(); }

private:
    void BeginLife(RangeF span);
    void FollowTimer();
    void Resume();
    void OnTimerCallback(std::string id, double duration, double remaining, EnumTimerStatus status);
    void ForgetWhatIsGone(DrawnObjectLifeCycle step);
    void OnLifeCycle(DrawnObjectLifeCycle step);

    Ref<DrawnObject> m_drawnObject;
    Shared<TimerData> timerData;
    std::string m_timerId;
    Event<> _onTimeExpired;
};
