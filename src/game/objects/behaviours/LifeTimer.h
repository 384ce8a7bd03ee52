#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Shared.h"
#include "foundation/Ranges.h"
#include "foundation/TimerData.h"

class DrawnObject;
enum class DrawnObjectLifeCycle : int;

/// An object's countdown by the wall clock: it goes on while the level is left and the game is closed. It is
/// a timer of the timer service, named after the object, and rests while the object stands on dead land.
class LifeTimer : public Component {
public:
    /// Finds the object's timer, or starts one when its kind has a life of its own ("ExtraTime Range").
    void Awake() override;
    void OnDestroy() override;
    /// Only while something keeps it from dying.
    void Update() override { SetToDie(); }

    /// One countdown at a time, of which a part may have passed. A temporary one is not saved.
    void StartCoolDown(double seconds, bool isTemporary, double passed = 0);
    /// Lets the object die of age, with the loot that its kind leaves then; as soon as nobody holds it.
    void SetToDie();
    // Each answers the seconds that were taken off.
    int SpeedUp(double fraction);
    void SpeedUpTotal();
    /// Ends the countdown and forgets it.
    void Clear();

    /// Heard each time that a countdown ends; at once, too, when one has ended already.
    void AddOnTimeExpired(const Callback<void()>& listener);

    bool IsExecuting() const { return timerData && timerData->Status == EnumTimerStatus::STARTED; }
    bool IsExpired() const { return timerData && timerData->Status == EnumTimerStatus::EXPIRED; }
    float TimeRemaining() const { return timerData ? float(timerData->RemainingTime) : 0; }
    /// The share that is left; 0 without a countdown.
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
