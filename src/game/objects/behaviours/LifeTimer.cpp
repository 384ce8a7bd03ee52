#include "objects/behaviours/LifeTimer.h"

#include <fmt/format.h>

#include "board/fog/Component_FilledWithDeath.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "foundation/ITimerService.h"
#include "loot/LootAdsDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"

void LifeTimer::Awake() {
    SetEnabled(false);
    m_drawnObject = GetComponent<DrawnObject>();
    if (!m_drawnObject) return;
    m_drawnObject->OnTriggerLifeCycle.Add({this, &LifeTimer::ForgetWhatIsGone});
    m_timerId = m_drawnObject->ToString();
    timerData = ZoServices::GetTimerService().GetTimer(m_timerId);
    if (timerData)
        FollowTimer();
    else if (m_drawnObject->Definition->ExtraTime)
        BeginLife(*m_drawnObject->Definition->ExtraTime);
    if (!timerData || !timerData->paused) return;
    if (m_drawnObject->Dead())
        m_drawnObject->DeathComponent->Event_OnRevived.Add({this, &LifeTimer::Resume});
    else
        Resume();
}

void LifeTimer::BeginLife(RangeF span) {
    try {
        StartCoolDown(span.Random(), false);
        if (m_drawnObject->Dead()) timerData->Pause();
    } catch (...) {
        LogError(fmt::format("创建倒计时失败 {} {} {}: {}", m_timerId,
                             std::string(m_drawnObject->Definition->PrefabName), span.ToString(),
                             CurrentErrorText()));
    }
}

/// Merged and sold objects never come back. Any others that leave the board may return, with their time.
void LifeTimer::ForgetWhatIsGone(DrawnObjectLifeCycle step) {
    using enum DeathReasonID;
    DeathReasonID reason = m_drawnObject->m_deathReason;
    if (step == DrawnObjectLifeCycle::Death &&
        (reason == MasterMatched || reason == SlaveMatched || reason == Sold))
        Clear();
}

void LifeTimer::OnDestroy() {
    if (!m_timerId.empty()) ZoServices::GetTimerService().RemoveListener(m_timerId);
}

/// The service has the timer, but this object may not be listening to it yet.
void LifeTimer::FollowTimer() {
    ITimerService& timers = ZoServices::GetTimerService();
    if (IsExecuting() && !timers.HasListener(m_timerId))
        timers.AddListener(m_timerId, {this, &LifeTimer::OnTimerCallback});
}

void LifeTimer::StartCoolDown(double seconds, bool isTemporary, double passed) {
    if (timerData) return LogInfo("StartCoolDown 已经有定时器了");
    timerData = Make<TimerData>(m_timerId, DateTime::UtcNow(), std::max(seconds, 0.0), false, isTemporary);
    ZoServices::GetTimerService().AddTimer(timerData, true);
    timerData->SetActivationTime(timerData->ActivationTime.AddSeconds(-passed));
    FollowTimer();
}

/// The time on dead land doesn't count.
void LifeTimer::Resume() {
    if (!timerData || !timerData->paused) return;
    timerData->Resume();
    timerData->SetActivationTime(
        DateTime::UtcNow().AddSeconds(timerData->RemainingTime - timerData->Duration));
    FollowTimer();
}

// ---- The end of the time ----

void LifeTimer::OnTimerCallback(std::string, double, double, EnumTimerStatus status) {
    if (status == EnumTimerStatus::EXPIRED && !Game::S().IsChangingScenes)
        _onTimeExpired.CallEach("OnTimeExpired");
}

void LifeTimer::AddOnTimeExpired(const Callback<void()>& listener) {
    _onTimeExpired.Remove(listener);
    _onTimeExpired.Add(listener);
    if (IsExpired()) listener();
}

/// If it is sold or merged in the meantime, it leaves nothing.
void LifeTimer::SetToDie() {
    bool dies = m_drawnObject->TrySetToSetToDying(DeathReasonID::LifeTimedOut);
    if (dies) m_drawnObject->OnTriggerLifeCycle.Add({this, &LifeTimer::OnLifeCycle});
    SetEnabled(!dies && !m_drawnObject->IsDying());
}

void LifeTimer::OnLifeCycle(DrawnObjectLifeCycle step) {
    if (step == DrawnObjectLifeCycle::Death) return ZoServices::GetTimerService().StopTimer(m_timerId);
    if (step != DrawnObjectLifeCycle::DeathLootCreate) return;
    if (auto left = LootAdsDefinition::Find(m_drawnObject->Definition->ExtraLootID))
        DrawnObject::CreateAtPointAndSwoopToFreeCell(*left, m_drawnObject->Position2D());
}

// ---- Speeding it up ----

float LifeTimer::Value() const {
    return timerData && timerData->Duration > 0 ? float(timerData->RemainingTime / timerData->Duration) : 0;
}
int LifeTimer::SpeedUp(double fraction) {
    return timerData ? int(timerData->SpeedUp(fraction)) : 0;
}
void LifeTimer::SpeedUpTotal() {
    if (timerData) timerData->SpeedUpPercent(1);
}
void LifeTimer::Clear() {
    if (timerData) ZoServices::GetTimerService().StopTimer(m_timerId);
    timerData = nullptr;
}
