#pragma once
#include <vector>

#include "ads/AdEvents.h"
#include "ads/AdRewardHelper.h"
#include "core/services/AbstractService.h"
#include "engine/core/Map.h"
#include "services/IAdvertising.h"

/// The base of the advertising services: keeps track of listeners, and of whom to tell how a video ended.
class AbstractAdvertising : public AbstractService, public IAdvertising {
public:
    void SetRewardHelper(Shared<AdRewardHelper> rewardHelper) override {
        m_rewardHelper = std::move(rewardHelper);
    }
    void AddListener(AdEvent eventType, Listener callBack, bool singleFire) override;
    /// Listeners for a single event are kept until then.
    void RemoveListener(AdEvent eventType, const Listener& callBack) override;
    void ResetListeners() override { m_listeners.Clear(); }

protected:
    /// Works on any thread. Listeners for a single event are called first.
    void Fire(AdEvent event, const AdEventData& data = {});
    bool HasListener(AdEvent event) const;

    Shared<AdRewardHelper> m_rewardHelper;

private:
    struct Listeners {
        std::vector<Listener> once, always;
    };
    Map<AdEvent, Listeners> m_listeners;
};
