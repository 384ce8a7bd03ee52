#include "ads/AdRewardHelper.h"

#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "foundation/logging/LoggerManager.h"

void AdRewardHelper::OnAdRewarded(int index) {
    mainthread::RunOrPost(
        [self = Shared(this), index] { self->End(index, AdEvent::REWARDED_REWARD_RECEIVED); });
}

void AdRewardHelper::OnAdClosed(int index, bool wait) {
    mainthread::RunOrPost([self = Shared(this), index, wait] { self->Close(index, wait).Forget(); });
}

void AdRewardHelper::OnShowFailed(int index) {
    mainthread::RunOrPost([self = Shared(this), index] {
        if (self->m_running.Contains(index))
            self->Close(index, true).Forget();
        else
            self->Tell(index, AdEvent::REWARDED_FAILED);
    });
}

Task<> AdRewardHelper::Close(int index, bool wait) {
    if (wait) co_await Delay(m_timeout);
    End(index, AdEvent::REWARDED_FAILED);
}

void AdRewardHelper::End(int index, AdEvent outcome) {
    if (!m_running.Remove(index)) return;
    bool isCurrent = Tell(index, outcome);
    LoggerManager::Logger().Debug(
        Format(outcome == AdEvent::REWARDED_FAILED ? "[[{0}]取消广告:{1}" : "[{0}]发放奖励:{1}", index,
               isCurrent),
        LoggerManager::NetWorkIronSourceID);
}

/// The result of an earlier show is ignored, or it would be mistaken for this one's.
bool AdRewardHelper::Tell(int index, AdEvent outcome) {
    if (index != m_current) return false;
    AdEventData data;
    data.ID = index;
    m_rewardAction(outcome, data);
    return true;
}
