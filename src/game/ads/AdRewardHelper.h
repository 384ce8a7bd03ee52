#pragma once
#include "ads/AdEvents.h"
#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

/// Networks tell of the reward and of the video's end in any order, and from any thread. This makes one
/// outcome of it for each show: a reward counts until some seconds after the video was closed.
class AdRewardHelper : public Object {
public:
    using RewardAction = Callback<void(AdEvent event, const AdEventData& data)>;
    AdRewardHelper(RewardAction rewardAction, double timeout)
        : m_rewardAction(std::move(rewardAction)), m_timeout(timeout) {}

    /// From now on only this show's outcome is told.
    void SetCurrentIndex(int index) { m_current = index; }
    void OnAdShow(int index) { m_running.Add(index); }

    // For the services. After the outcome they change nothing any more.
    void OnAdRewarded(int index);
    /// Waits for a late reward, or takes the show for lost at once.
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
