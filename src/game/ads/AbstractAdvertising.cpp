#include "ads/AbstractAdvertising.h"

#include <algorithm>

#include "engine/core/MainThread.h"

void AbstractAdvertising::AddListener(AdEvent eventType, Listener callBack, bool singleFire) {
    Listeners& listeners = m_listeners.GetOrAdd(eventType);
    (singleFire ? listeners.once : listeners.always).push_back(std::move(callBack));
}

void AbstractAdvertising::RemoveListener(AdEvent eventType, const Listener& callBack) {
    std::vector<Listener>& listeners = m_listeners.GetOrAdd(eventType).always;
    if (auto found = std::ranges::find(listeners, callBack); found != listeners.end()) listeners.erase(found);
}

bool AbstractAdvertising::HasListener(AdEvent event) const {
    const Listeners* listeners = m_listeners.Find(event);
    return listeners && !(listeners->once.empty() && listeners->always.empty());
}

void AbstractAdvertising::Fire(AdEvent event, const AdEventData& data) {
    mainthread::RunOrPost([self = Shared(this), event, data] {
        Listeners& listeners = self->m_listeners.GetOrAdd(event);
        std::vector<Listener> heard = std::exchange(listeners.once, {});  // a call may add or remove some
        heard.insert(heard.end(), listeners.always.begin(), listeners.always.end());
        for (const Listener& listener : heard) listener(event, data);
    });
}
