#pragma once
#include "core/events/GameEvents.h"
#include "engine/core/Static.h"

/// A discount on challenge levels, for developers. What players pay depends on the pool's magic instead.
class ChallengeLevelDiscount {
public:
    static ChallengeLevelDiscount& GetInstance() { return Static<ChallengeLevelDiscount>(); }

    bool IsStarted() const { return m_isStarted; }
    void StartAction() { Set(true); }
    void StopAction() { Set(false); }

private:
    void Set(bool isStarted) {
        m_isStarted = isStarted;
        GameEventChallengeDiscount::Fire(isStarted);
    }

    bool m_isStarted = false;
};
