#pragma once
#include "ads/AdEvents.h"
#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

/// Networks report the reward and the end of the video in any order, and on any thread. This turns them into
/// one outcome per show: a reward counts until a few seconds after the video was closed.
class AdRewardHelper : public Object {
public:
    using RewardAction = Callback<void(AdEvent event, const AdEventData& data)>;
    AdRewardHelper(RewardAction rewardAction, double timeout)
        : m_rewardAction(std::move(rewardAction)), m_timeout(timeout) {}

    /// From now on, only reports this show's outcome.
    void SetCurrentIndex(int index) { m_current = index; }
    void OnAdShow(int index) { m_running.Add(index); }

    // For the services. After the outcome, only `OnShowFailed` still has an effect: it reports a failure.
    void OnAdRewarded(int index);
    /// Waits for a late reward, or treats the show as failed at once.
    void OnAdClosed(int index, bool wait);
    void OnShowFailed(int index);

private:
    Task<> Close(int index, bool wait);
    void End(int index, AdEvent outcome);
    bool Tell(int index, AdEvent outcome);

    RewardAction m_rewardAction;
    double m_timeout;
    int m_current = 0;
    List<int> m_running;  // shows without an outcome
};
